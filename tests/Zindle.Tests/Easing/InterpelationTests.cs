using System.Numerics;
using Thornmaw.Engine;
using Xunit;
using ZindleTools.API;
using ZindleTools.Utilities;

namespace Thornmaw.Zindle.Tests.Easing;

public sealed class InterpelationTests
{
    [Theory]
    // Half a step before the start, then at 0, 0.25, 0.5, 1 and half a step after the end.
    [InlineData(InterpelationType.Lerp, 0, 0, 2.5, 5, 10, 10)]
    [InlineData(InterpelationType.Slerp, 0, 0, 2.5, 5, 10, 10)]
    [InlineData(InterpelationType.SmoothStep, 0, 0, 1.5625, 5, 10, 10)]
    [InlineData(InterpelationType.Bezier, -5, 0, 2.5, 5, 10, 15)]
    [InlineData(InterpelationType.Spring, 0, 0, 6.6334, 10.5102, 10, 10)]
    [InlineData(InterpelationType.Sine, 0, 0, 3.8268, 7.0711, 10, 10)]
    [InlineData(InterpelationType.Cubic, 0, 0, 5.7812, 8.75, 10, 10)]
    [InlineData(InterpelationType.Back, -42.8928, 0, 8.1741, 10.877, 10, 17.6309)]
    [InlineData(InterpelationType.Elastic, 25.0692, 4.5977, 11.1897, 10.2777, 9.9902, 10.0003)]
    [InlineData(InterpelationType.Bounce, 18.9062, 0, 4.7266, 7.6562, 10, 10)]
    [InlineData(InterpelationType.AnimationCurve, 0, 0, 6.25, 10, 0, 0)]
    public void EveryWayFromZeroToTen(
        InterpelationType type, float before, float start, float quarter, float half, float end, float after)
    {
        var curve = Curve.Parse("0 0, 0.5 1, 1 0");
        float[] times = [-0.5f, 0, 0.25f, 0.5f, 1, 1.5f];
        float[] expected = [before, start, quarter, half, end, after];
        for (var i = 0; i < times.Length; i++)
        {
            Assert.Equal(expected[i], Interpelation.Interpelate(0f, 10f, times[i], type, curve), 0.001f);
            Assert.Equal(expected[i], Interpelation.InterpelateDouble(0, 10, times[i], type, curve), 0.001);
        }
    }

    [Fact]
    public void OtherKindsOfValuesFollowTheSameWays()
    {
        Assert.Equal(new Vector3(0, 5, 10), Interpelation.Interpelate(new Vector3(0, 0, 20), new Vector3(0, 10, 0), 0.5f, InterpelationType.SmoothStep));
        Assert.Equal(new Color(0.5f, 0.5f, 0.5f), Interpelation.Interpelate(Color.Black, Color.White, 0.5f, InterpelationType.Lerp));
        var half = Interpelation.Interpelate(Quaternion.Identity, Rotations.Euler(0, 90, 0), 0.5f, InterpelationType.Slerp);
        Assert.Equal(45, half.ToEuler().Y, 0.01f);
        Assert.Throws<ArgumentOutOfRangeException>(() => Interpelation.Interpelate(Color.Black, Color.White, 0, InterpelationType.Bezier));
        Assert.Throws<ArgumentOutOfRangeException>(() => Interpelation.Interpelate(0f, 1f, 0, (InterpelationType)11));
    }

    [Theory]
    [InlineData(new float[] { 7 }, 0.3f, 7)]
    [InlineData(new float[] { 0, 4 }, 2, 8)]
    [InlineData(new float[] { 0, 4, 0 }, 0.5f, 2)]
    [InlineData(new float[] { 0, 0, 0, 0, 0, 32 }, 0.5f, 1)]
    [InlineData(new float[] { 0, 0, 32, 0, 0, 0 }, 0.5f, 10)]
    [InlineData(new float[] { }, 0.5f, 0)]
    [InlineData(null, 0.5f, 0)]
    public void PathsBendTowardsTheirPoints(float[]? points, float time, float expected) =>
        Assert.Equal(expected, Interpelation.Interpelate(points, time, InterpelationType.Bezier), 4);

    [Fact]
    public void AStateFollowsItsTarget()
    {
        var rotation = new QuaternionInterpelationState { to = Rotations.Euler(0, 90, 0) };
        var number = new FloatInterpelationState { from = 2, to = 4 };
        Assert.Equal(3, number.Interpelate(0.5f));
        for (var i = 0; i < 200; i++)
        {
            rotation.SmoothDamp(0.2f, float.PositiveInfinity, 0.02f);
            number.SmoothDamp(0.2f, float.PositiveInfinity, 0.02f);
        }
        Assert.True(rotation.ReachedTarget());
        Assert.Equal(4, number.current, 3);
    }
}
