using System.Numerics;
using Xunit;

namespace Thornmaw.Engine.Tests;

public sealed class BodyTests
{
    private const string Figure =
        """
        detail 40
        colour hide #40A060   # green
        colour claw #FFFFFF gloss
        skin Red
        colour hide #FF0000
        bone hips 0 1 0
        limb 0 .8 0  0 1.4 0  .3 .2 hide
        both bone thigh of hips .2 .8 0
        limb thigh  .2 .1 0  .12 .08 hide soft .1
        both bone foot of thigh .2 .1 0
        ball foot .1 claw soft 0
        on hips
        part gear
        both limb .1 1.5 0  .5 1.9 0  .08 .02 claw soft 0 bend .1 -.1 0 middle .07
        ring 0 1.1 0  .27 .05 claw soft 0 turn 10 0 0 squash 1 1.5 1
        box 0 1.1 .3  .2 .14 .1 claw soft 0
        """;

    [Fact]
    public void APairIsMirroredWithItsBones()
    {
        var body = Bodies.Sculpt("figure", Figure);

        Assert.Equal(["hips", "thigh.R", "thigh.L", "foot.R", "foot.L"], body.Bones.Select(bone => bone.Name));
        Assert.Equal("thigh.L", body.Bones[body.Bones[body.BoneIndex("foot.L")].Parent].Name);
        Assert.Equal(body.Mesh.Highest.X, -body.Mesh.Lowest.X, 0.01f);
        var leftFoot = body.Mesh.Vertices.Where(vertex => vertex.Position is { X: < -0.1f, Y: < 0.015f }).ToArray();
        Assert.NotEmpty(leftFoot);
        Assert.All(leftFoot, vertex => Assert.Equal(body.BoneIndex("foot.L"), vertex.Bone0));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.003f)]
    public void TheSurfaceIsClosedFacesOutwardsAndHangsOnItsBones(float tolerance)
    {
        var mesh = Bodies.Sculpt("figure", Figure).Mesh.Within(tolerance);

        var edges = new Dictionary<(int, int), int>();
        for (var i = 0; i < mesh.Indices.Length; i += 3)
        {
            var corners = mesh.Indices[i..(i + 3)];
            for (var k = 0; k < 3; k++)
                edges[(corners[k], corners[(k + 1) % 3])] = edges.GetValueOrDefault((corners[k], corners[(k + 1) % 3])) + 1;
            var (a, b, c) = (mesh.Vertices[corners[0]], mesh.Vertices[corners[1]], mesh.Vertices[corners[2]]);
            var face = Vector3.Cross(b.Position - a.Position, c.Position - a.Position);
            if (face.Length() > 1e-5f)
                Assert.True(Vector3.Dot(face, a.Normal + b.Normal + c.Normal) < 0, $"triangle {i / 3} looks inwards");
        }
        Assert.All(edges, edge => Assert.Equal(edge.Value, edges.GetValueOrDefault((edge.Key.Item2, edge.Key.Item1))));
        Assert.All(mesh.Vertices, vertex => Assert.Equal(255, vertex.Weight0 + vertex.Weight1 + vertex.Weight2 + vertex.Weight3));
    }

    [Fact]
    public void CoarserCopiesKeepShapeAndColoursWithAFractionOfTheVertices()
    {
        var finest = Bodies.Sculpt("figure", Figure).Mesh;
        var coarse = finest.Within(0.006f);

        Assert.Same(finest, finest.Within(0.001f));
        Assert.InRange(coarse.Vertices.Length, 1, finest.Vertices.Length / 3);
        Assert.InRange(Volume(coarse) / Volume(finest), 0.9f, 1.02f);
        Assert.Contains(coarse.Vertices, vertex => vertex is { Swatch: 1, Position: { X: < 0, Y: < 0.03f } });

        static float Volume(Mesh mesh) => mesh.Indices.Select(corner => mesh.Vertices[corner].Position).Chunk(3)
            .Sum(corners => Vector3.Dot(corners[0], Vector3.Cross(corners[1], corners[2])));
    }

    [Fact]
    public void EyesSitOnTheSurfaceAndTheirLidsHideInThemUntilTheyGrow()
    {
        var body = Bodies.Sculpt("face", """
            colour hide #40A060
            colour iris #0000FF
            colour white #FFFFFF
            colour pupil #000000
            bone head 0 1 0
            ball head .3 hide
            part hat
            ball 0 1.5 0 .2 hide soft 0
            on head
            eyes .1 1 5  .06 .06 iris hide
            drop hat
            """);
        var lid = body.BoneIndex("lid.R");
        var hinge = body.Bones[lid].Position;
        var lidFront = body.Mesh.Vertices.Where(vertex => vertex.Bone0 == lid).Max(vertex => vertex.Position.Z);

        Assert.Equal(1.3f, body.Mesh.Highest.Y, 0.01f);
        Assert.InRange(body.Mesh.Highest.Z, 0.31f, 0.34f);
        Assert.True(lidFront < body.Mesh.Highest.Z && hinge.Z + 2 * (lidFront - hinge.Z) > body.Mesh.Highest.Z);
    }

    [Fact]
    public void SkinsChangeOnlyWhatTheyName()
    {
        var body = Bodies.Sculpt("figure", Figure);

        Assert.Equal(["#FF0000", "#FFFFFF"], body.ColoursOf("red").Select(swatch => swatch.Color.ToString()));
        Assert.Equal(["#40A060", "#FFFFFF"], body.ColoursOf("unknown").Select(swatch => swatch.Color.ToString()));
    }

    [Theory]
    [InlineData("ball 0 0 0 1 red", "line 2: there is no colour 'red'; name it first: colour red #RRGGBB")]
    [InlineData("ball 0 0 zero 1 blue", "line 2: the place (z) should be a number, not 'zero'")]
    [InlineData("limb 0 0 0 0 1 0 -.1 blue", "line 2: the radius at the first end must be above 0")]
    [InlineData("ball 0 0 0 1 blue sofft .1",
        "line 2: 'sofft' is not understood: after the colour come soft, rough, sway, turn, squash, bend, middle or round")]
    [InlineData("bone hand of arm 0 0 0", "line 2: there is no bone 'arm' above this line")]
    [InlineData("both bone hand -.1 0 0", "line 2: of a pair, give the right side (x above 0): the left one is its mirror image")]
    [InlineData("drop hat", "line 2: there is no part 'hat' above this line")]
    [InlineData("ball ~ 0 0 0 1 blue", "line 2: there is no melted solid above this line to put it on")]
    [InlineData("cut ball 0 0 0 1 blue", "line 2: the body has no solid form")]
    public void AMistakeIsNamedWithItsLine(string line, string complaint)
    {
        var mistake = Assert.Throws<InvalidDataException>(() => Bodies.Sculpt("bad", "colour blue #0000FF\n" + line, "bad.body"));

        Assert.Equal($"bad.body {complaint}.", mistake.Message);
    }

    /// <summary>Artists change a file while the game runs: new bones, new colours, and now and then a slip.</summary>
    [Fact]
    public void AChangedFileIsTakenOverAndAFaultyOneLeavesTheOldBody()
    {
        GameLoop.Reset();
        using var content = new ContentFolder();
        content.Write("bodies/figure.body", Figure);
        content.Write("animation/figure.animator", "clip Rest 1 loop\n  at 0\n    tail turn 0 0 90\nstate Rest");
        var renderer = new SceneObject("figure").AddComponent<SkinnedMeshRenderer>();
        renderer.BodyName = "figure";
        renderer.Skin = "Red";
        renderer.SceneObject.AddComponent<Animator>().Controller = AnimatorController.Load("figure");
        GameLoop.Step(0.1f);

        Change(Figure.Replace("#FF0000", "#EE0000") + "\nbone tail of hips 0 1 -.3\nlimb tail 0 1 -1 .1 hide");
        GameLoop.Step(0.1f);
        Assert.Equal(6, renderer.Skeleton!.Turns.Length);
        Assert.Equal(90, Rotations.Angle(renderer.Skeleton.RotationOf(5), Quaternion.Identity), 0.1f);
        Assert.Equal("#EE0000", renderer.Material.Palette![0].Color.ToString());

        Change("colour oops");
        GameLoop.Step(0.1f);
        Assert.Equal(6, renderer.Skeleton!.Turns.Length);
        GameLoop.Reset();

        void Change(string text)
        {
            content.Write("bodies/figure.body", text);
            File.SetLastWriteTimeUtc(Content.PathOf("bodies/figure.body"), DateTime.UtcNow.AddSeconds(text.Length));
            Bodies.ReloadChanged();
        }
    }
}
