using Xunit;

namespace Thornmaw.Engine.Tests.Numbers;

public sealed class CurveTests
{
    [Theory]
    [InlineData("0 0, 1 10", -1, 0)]
    [InlineData("0 0, 1 10", 0.25, 2.5)]
    [InlineData("0 0, 1 10", 2, 10)]
    [InlineData("0 0 0, 1 1 0", 0.25, 0.15625)]
    [InlineData("0 0 0, 1 1 0 5, 2 1 0", 1.25, 1.703125)]
    [InlineData("", 1, 0)]
    public void RunsThroughItsKeys(string text, float time, float expected)
    {
        Assert.Equal(expected, Curve.Parse(text).Evaluate(time), 5);
        Assert.Equal(expected, Curve.Parse(Curve.Parse(text).ToString()).Evaluate(time), 5);
    }

    [Fact]
    public void StaysBetweenItsKeysWithoutSlopes()
    {
        var curve = Curve.Parse("0 0, 0.1 1, 0.5 1, 1 0");
        for (var i = 0; i <= 100; i++)
            Assert.InRange(curve.Evaluate(i / 100f), 0, 1.00001f);
        Assert.Equal(1, curve.Evaluate(0.3f), 5);
    }

    [Theory]
    [InlineData("0 #000000, 1 #FFFFFF00", 0.5, "#80808080")]
    [InlineData("0.5 #FF0000, 1 #00FF00", 0.1, "#FF0000")]
    [InlineData("fixed 0.5 #FF0000, 1 #00FF00", 0.6, "#00FF00")]
    [InlineData("0 #FF0000; 0 0, 0.5 1, 1 0", 0.75, "#FF000080")]
    public void GradientsBlendColourAndOpacity(string text, float time, string expected)
    {
        Assert.Equal(expected, Gradient.Parse(text).Evaluate(time).ToString());
        Assert.Equal(expected, Gradient.Parse(Gradient.Parse(text).ToString()).Evaluate(time).ToString());
    }

    [Theory]
    [InlineData("0 0, 0 1", "must grow")]
    [InlineData("0", "time, value")]
    [InlineData("0 x", "'x'")]
    public void FaultsAreNamed(string text, string expected) =>
        Assert.Contains(expected, Assert.Throws<FormatException>(() => Curve.Parse(text)).Message);
}
