using System.Numerics;
using Thornmaw.Client.DevScenes;
using Thornmaw.Client.Tests.Framework;
using Thornmaw.Engine;
using Thornmaw.Pathing;
using Thornmaw.Simulation;
using Xunit;
using Button = Thornmaw.Engine.Button;

namespace Thornmaw.Client.Tests.DevScenes;

public sealed class DeveloperSceneTests : RunningGame
{
    public static TheoryData<string> AllScenes()
    {
        DeveloperScenes.Define();
        return [.. DeveloperScenes.Names];
    }

    [Theory]
    [MemberData(nameof(AllScenes))]
    public void EverySceneOfTheCommandLineOpensAndRuns(string scene)
    {
        DeveloperScenes.Define();
        Scenes.Load(scene);
        Step(120);

        Assert.True(Camera.All.Count > 0 || Canvases.AnyOpen, "The scene shows nothing.");
    }

    [Fact]
    public void TheSamplesReportThePhasesInOrder()
    {
        Open("Samples");

        var lines = Objects.Find<LogText>()!.GetComponent<Text>()!.Value.Split('\n');
        string[] expected =
        [
            "Plugin Preloaded", "Plugin Loading", "Downloading Asset Bundle", "Plugin Loaded", "Application started with MySetting set to True",
            "Application started with Service - MySetting set to True", "Registered",
        ];
        Assert.Equal(expected, lines.Intersect(expected));
        Assert.Contains(lines, line => Guid.TryParse(line, out _));
    }

    [Fact]
    public void TheFatalityBenchKillsAndRevivesAndItsKeysMoveBarAndClock()
    {
        Open("FatalityBench");
        var bench = Objects.Find<DevSceneController>()!;
        var target = bench.target.character!.GetComponent<Animator>()!;

        Press("Fatality");
        Step(40);
        Assert.True(target.GetBool(Animator.Hash("IsDead")));
        Press("Respawn");
        Assert.False(target.GetBool(Animator.Hash("IsDead")));

        Hold(1, Key.LeftShift, Key.Digit3);
        Assert.Equal(0.3f, bench.healthbar!.m_healImpactSlider!.FillAmount, 0.001f);
        Hold(120, Key.A);
        Assert.Equal(0, Clock.Scale);
        Hold(1, Key.D);
        Assert.Equal(1, Clock.Scale);
    }

    [Fact]
    public void TheEffectBenchShowsOneEffectAtATime()
    {
        Open("EffectBench");
        var mouth = Objects.Find<EffectTestRunner>()!.TargetMap!.Targets[EffectTarget.Mouth];

        Press("Play");
        Press("Play");
        Assert.True(Assert.Single(mouth.Children).SceneObject.ActiveInHierarchy);
        Step(32);
        Assert.Empty(mouth.Children);
    }

    [Fact]
    public void ThePlatformersFigureStopsAtAWallAndJumpsTwice()
    {
        Open("Platformer");
        var player = Objects.Find<Player>()!;

        Hold(120, Key.D);
        Assert.InRange(player.Transform.Position.X, 19, 20);
        for (var jump = 0; jump < 3; jump++)
            Hold(5, Key.Space);
        Assert.Equal(0, player.JumpsLeft);
        Hold(20, Key.D);
        Step(120, 1 / 60f);
        Assert.Equal((8, 2), (player.Transform.Position.Y, player.JumpsLeft));
        Assert.Equal(6, player.SceneObject.GetComponentInChildren<SkinnedMeshRenderer>()!.Transform.Position.Y, 0.01f);
    }

    [Fact]
    public void ThePathGoesThroughTheBossAreaOrAroundIt()
    {
        Open("PathNodes");
        var search = Objects.Find<PathingNodeManager>()!;

        Press("Through");
        Assert.Equal(["E2", "D2", "C2", "B2"], search.TestPath.Select(node => node.id));
        Press("Around");
        Assert.Equal(6, search.TestPath.Length);
        Assert.DoesNotContain(search.TestPath, node => node.isCenterBossArea);
    }

    [Theory]
    [InlineData(5000, 1, false, "Something went wrong")]
    [InlineData(0, 1, true, "There is no path node 'nowhere'.")]
    [InlineData(0, 300, false, "more than 256 nodes")]
    public void ASearchThatFailsSaysWhyAndKeepsTheOldPath(float startX, int neighbours, bool hasUnknown, string error)
    {
        var search = new SceneObject("Search").AddComponent<PathingNodeManager>();
        var others = Enumerable.Range(1, neighbours).Select(i => new Node { id = $"n{i}", Position = new(i, 0, 0) }).ToArray();
        search.Nodes = [new() { id = "start", neighbors = hasUnknown ? ["nowhere"] : [.. others.Select(node => node.id)] }, .. others];
        var before = search.TestPath = [others[0]];

        search.FindPath(new(startX, 0), Vector2.UnitX, excludeCenter: false);

        Assert.Same(before, search.TestPath);
        Assert.Contains(error, Assert.Single(Errors));
        Errors.Clear();
    }

    [Theory]
    [InlineData("Gallery", "Ground")]
    [InlineData("Popups", "Connection lost")]
    [InlineData("PrizeWheel", "Prize wheel")]
    public void AStillSceneShowsItsThingsWithoutAnError(string scene, string expected)
    {
        DeveloperScenes.Define();
        Open(scene);

        WaitFor(() => Shows(expected) || Objects.Find<Ground>()?.Name == expected);
        if (scene == "PrizeWheel")
            WaitFor(static () => Math.Abs(Objects.FindAll<WheelPrizeView>().Sum(static prize => prize.Slice.FillAmount) - 1) < 0.001f);
        Step(5);
    }

    [Theory]
    [InlineData("BusyHud", GameState.Running)]
    [InlineData("MatchEnd", GameState.Ended)]
    public void ASceneWithAMatchRunsItWithoutAnError(string scene, GameState reached)
    {
        DeveloperScenes.Define();
        Scenes.Load(scene);
        Step();
        Objects.Find<DirectMatch>()!.ShowsLand = false;

        WaitFor(() => CharacterView.GetLockstepGameState() == reached);
        Seconds(3);
    }

    private static void Open(string scene)
    {
        Scenes.Load(scene);
        Step(4);
    }

    private static void Press(string button)
    {
        Objects.FindAll<Button>().Single(found => found.Name == button).Click();
        Step();
    }

    private static void Hold(int frames, params Key[] keys)
    {
        foreach (var key in keys)
            Devices.PressKey(key);
        Step(frames, 1 / 60f);
        Devices.ReleaseAll();
        Step(1, 1 / 60f);
    }
}
