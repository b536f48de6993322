using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Xunit;

namespace Thornmaw.Client.Tests.Presentation;

public sealed class SmallBehaviourTests : EngineTest
{
    [Theory]
    [InlineData(true, 6)]
    [InlineData(false, 8)]
    public void ALineRunsFromRectangleToRectangle(bool isContiguous, int vertices)
    {
        var (a, b, c) = (Point(0, 0), Point(100, 0), Point(100, 100));
        var line = Point(0, 0).SceneObject.AddComponent<UILineLinker>();
        line.links = [new() { startTarget = a, endTarget = b }, new() { startTarget = b, endTarget = c }];
        (line.width, line.isContiguous, line.startColor, line.lineStartTarget) = (10, isContiguous, new(0, 0, 0), a);

        var mesh = new GraphicMesh();
        line.Populate(mesh);
        Assert.Equal((vertices, 12), (mesh.VertexCount, mesh.Indices.Count));
        Assert.Equal([new(0, 5), new(0, -5), new(95, 100), new(105, 100)], (Vector2[])[.. mesh.Positions[..2], .. mesh.Positions[^2..]]);
        Assert.Equal([0, 0.5f, 1], mesh.Colors.Select(static color => color.R).Distinct());
        Assert.Equal(5, Vector2.Distance(new(100, 0), mesh.Positions[2]), 0.001f);

        a.SceneObject.SetActive(false);
        line.Populate(mesh = new());
        Assert.Equal(0, mesh.VertexCount);

        static RectTransform Point(float x, float y)
        {
            var point = new SceneObject("Point").AddComponent<RectTransform>();
            point.Position = new(x, y, 0);
            return point;
        }
    }

    [Fact]
    public void AMarkFadesOnceForEachEnabling()
    {
        var mark = new SceneObject("Mark").AddComponent<Projector>();
        var fade = mark.SceneObject.AddComponent<ProjectorFade>();
        Step(90, 1 / 60f);
        Assert.Equal((0, false), (mark.Color.A, fade.Enabled));
        fade.Enabled = true;
        Step(30, 1 / 60f);
        Assert.Equal(0.5f, mark.Color.A, 0.05f);
    }

    [Fact]
    public void ARotatorGoesOnFromWhereItsObjectStandsAndALockHoldsAgainstIt()
    {
        var wheel = new SceneObject("Wheel");
        wheel.Transform.Angles = new(0, 30, 0);
        wheel.AddComponent<AxisRotator>();
        var gondola = new SceneObject("Gondola", wheel.Transform).AddComponent<OrientationLock>();
        Step(120, 1 / 60f);
        Assert.Equal(60, wheel.Transform.Angles.Y, 1f);
        Assert.Equal(0, Rotations.Angle(Quaternion.Identity, gondola.Transform.Rotation), 0.5f);
    }
}
