using System.Numerics;
using CsCheck;
using Xunit;

namespace Thornmaw.Engine.Tests;

public sealed class BlendTests : EngineTest
{
    [Fact]
    public void SmoothDampArrivesWithoutOvershooting()
    {
        Gen.Select(Gen.Float[-50, 50], Gen.Float[-50, 50], Gen.Float[0.05f, 2], Gen.Float[0.001f, 0.1f]).Sample((start, target, time, step) =>
        {
            var (current, velocity) = (start, 0f);
            for (var passed = 0f; passed < time * 6; passed += step)
            {
                var next = Blend.SmoothDamp(current, target, ref velocity, time, step: step);
                if (MathF.Abs(target - next) > MathF.Abs(target - current) + 1e-4f)
                    return false;
                if ((target - start) * (target - next) < -1e-3f)
                    return false;
                current = next;
            }
            return MathF.Abs(current - target) < 0.02f * MathF.Max(1, MathF.Abs(target - start));
        });

        var speed = new Vector3(1, 0, 0);
        Assert.Equal(Vector3.One, Blend.SmoothDamp(Vector3.One, Vector3.Zero, ref speed, 1, step: 0));
        var still = 0f;
        Assert.InRange(Blend.SmoothDamp(0, 100, ref still, 0.1f, maxSpeed: 5, step: 0.1f), 0.1f, 0.5f);
    }

    [Theory]
    [InlineData(350, 10, 20)]
    [InlineData(10, 350, -20)]
    [InlineData(-90, 90, 180)]
    [InlineData(0, 725, 5)]
    public void AnglesTakeTheShortestWay(float from, float to, float way) => Assert.Equal(way, Blend.AngleBetween(from, to), 3);

    [Theory]
    [InlineData(0, 90, 0, 1, 0, 0)]
    [InlineData(90, 0, 0, 0, -1, 0)]
    [InlineData(0, 0, 90, 0, 0, 1)]
    [InlineData(-45, 180, 30, 0, 0.7071f, -0.7071f)]
    public void AnglesTurnForwardClockwise(float x, float y, float z, float toX, float toY, float toZ) =>
        Assert.True(Vector3.Distance(new(toX, toY, toZ), Vector3.Transform(Vector3.UnitZ, Rotations.Euler(x, y, z))) < 1e-3f);

    [Fact]
    public void RotationsComeBackFromAnglesAndDirections()
    {
        var angle = Gen.Float[-360, 360];
        Gen.Select(angle, angle, angle).Sample((x, y, z) =>
        {
            var rotation = Rotations.Euler(x, y, z);
            var (forward, up) = (Vector3.Transform(Vector3.UnitZ, rotation), Vector3.Transform(Vector3.UnitY, rotation));
            return Rotations.Angle(rotation, Rotations.Euler(rotation.ToEuler())) < 0.05f
                && Rotations.Angle(rotation, Rotations.Look(forward, up)) < 0.05f;
        });
        Assert.Equal(Vector3.UnitY, Vector3.Transform(Vector3.UnitZ, Rotations.Look(Vector3.UnitY)), Close);
        Assert.Equal(Quaternion.Identity, Rotations.Look(Vector3.Zero));

        static bool Close(Vector3 a, Vector3 b) => Vector3.Distance(a, b) < 1e-5f;
    }

    [Fact]
    public void ANewParentLeavesTheWorldPlaceAlone()
    {
        var (parent, child) = (new SceneObject("parent").Transform, new SceneObject("child").Transform);
        (parent.Position, parent.LocalAngles, parent.LocalScale) = (new(5, 1, -3), new(0, 90, 0), new(2, 2, 2));
        (child.Position, child.Angles, child.LocalScale) = (new(7, 1, -3), new(0, 45, 0), new(4, 4, 4));
        child.SetParent(parent);
        // What lies to the right of a parent that looks right lies in front of it.
        AssertClose(new(0, 0, 1), child.LocalPosition);
        AssertClose(new(7, 1, -3), child.Position);
        AssertClose(new(0, 45, 0), child.Angles);
        AssertClose(new(2, 2, 2), child.LocalScale);

        parent.Position += Vector3.UnitY;
        AssertClose(new(7, 2, -3), child.Position);
        AssertClose(new(7, 2, -3), child.LocalToWorld.Translation);
        child.SetParent(null, keepWorldPlace: false);
        AssertClose(new(0, 0, 1), child.Position);
        Assert.Throws<InvalidOperationException>(() => parent.SetParent(parent));

        static void AssertClose(Vector3 expected, Vector3 actual) => Assert.True(Vector3.Distance(expected, actual) < 1e-3f, $"{actual}");
    }

    [Fact]
    public void ColoursTurnIntoHuesAndBack() =>
        Gen.Select(Gen.Float[0, 1], Gen.Float[0, 1], Gen.Float[0, 1]).Sample((r, g, b) =>
        {
            var (hue, saturation, value) = new Color(r, g, b).ToHsv();
            return Vector4.Distance((Vector4)new Color(r, g, b), (Vector4)Color.FromHsv(hue, saturation, value)) < 1e-4f;
        });
}
