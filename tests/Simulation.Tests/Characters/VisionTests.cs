using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests.Characters;

public sealed unsafe class VisionTests
{
    private readonly TestArena _arena = new();

    public VisionTests()
    {
        _arena.AddPlayer(Team.Blue);
        _arena.AddPlayer(Team.Red);
        _arena.Rules.VisionUpdateRate = 0;
    }

    [Fact]
    public void EverybodyLooksAroundEveryFourteenthTick()
    {
        _arena.Rules.VisionUpdateRate = FP.Parse("0.2");
        var frame = _arena.Play();
        var seen = new List<int>();
        for (var tick = 1; tick <= 30; tick++)
        {
            _arena.HeroOf(0)->VisionStatus.VisibleToBlueTeam = false;
            _arena.Tick();
            if (_arena.HeroOf(0)->VisionStatus.VisibleToBlueTeam)
                seen.Add(tick);
        }
        // The first look was in the tick in which play began.
        Assert.Equal([14, 28], seen);
    }

    [Theory]
    [InlineData("12.9", true)]
    [InlineData("13.1", false)]
    public void SightEndsWhereBodiesNoLongerReachIntoIt(string distance, bool isSeen)
    {
        Place(FP.Parse(distance));
        Assert.Equal(isSeen, _arena.HeroOf(1)->VisionStatus.VisibleToBlueTeam);
        Assert.True(_arena.HeroOf(1)->VisionStatus.VisibleToRedTeam);
    }

    [Fact]
    public void BrushHidesWhoeverHasNotAttackedFromIt()
    {
        AddBrush();
        Place(8);
        Assert.True(_arena.HeroOf(1)->VisionStatus.InBrush);
        Assert.False(_arena.HeroOf(1)->VisionStatus.VisibleToBlueTeam);
        _arena.HeroOf(1)->VisionStatus.RevealTimer = 1;
        _arena.Tick();
        Assert.True(_arena.HeroOf(1)->VisionStatus.VisibleToBlueTeam);
        _arena.Tick(62);
        Assert.False(_arena.HeroOf(1)->VisionStatus.VisibleToBlueTeam);

        _arena.HeroOf(1)->VisionStatus.RevealTimer = 1;
        _arena.HeroOf(1)->Transform2D.Position.X = 10;
        _arena.Tick();
        Assert.False(_arena.HeroOf(1)->VisionStatus.InBrush);
        Assert.Equal(0, _arena.HeroOf(1)->VisionStatus.RevealTimer);
    }

    [Fact]
    public void AnAttackFromBrushRevealsForItsTimeHoweverRarelyAnybodyLooks()
    {
        _arena.Rules.VisionUpdateRate = FP.Parse("0.2");
        AddBrush();
        Place(8);
        _arena.Tick(14);
        _arena.HeroOf(1)->VisionStatus.RevealTimer = FP.Parse("1.5");
        _arena.Tick(85);
        Assert.True(_arena.HeroOf(1)->VisionStatus.VisibleToBlueTeam);
        _arena.Tick(20);
        Assert.False(_arena.HeroOf(1)->VisionStatus.VisibleToBlueTeam);
    }

    [Fact]
    public void TheDeadSeeAndAreSeenForAWhile()
    {
        Place(8);
        foreach (var seat in new[] { 0, 1 })
            _arena.Hero.CharacterDeath(_arena.Frame, _arena.HeroOf(seat), default, null);
        _arena.Tick(179);
        Assert.True(_arena.HeroOf(1)->VisionStatus.VisibleToBlueTeam);
        _arena.Tick(3);
        Assert.False(_arena.HeroOf(1)->VisionStatus.VisibleToBlueTeam);
        Assert.False(_arena.HeroOf(1)->VisionStatus.VisibleToRedTeam);
    }

    [Theory]
    [InlineData("4.9", true)]
    [InlineData("5", false)]
    public void SomeHeroesFeelEnemiesThatTheyCannotSee(string distance, bool isFelt)
    {
        AddBrush();
        _arena.Rules.NearSenseRange = 5;
        _arena.Hero.HasNearSense = true;
        Place(FP.Parse(distance));
        Assert.Equal(isFelt, _arena.HeroOf(0)->VisionStatus.NearSenseTingling);
    }

    /// <summary>A square of brush from 6 to 10 to the right of the middle.</summary>
    private void AddBrush()
    {
        _arena.Map.StaticColliders = [new() { Layer = Layers.Brush, Shape = ShapeConfig.Box(4, 4), Position = new(8, 0) }];
        _arena.Layout.Brush = [new() { Shape = ShapeConfig.Box(4, 4), Position = new(8, 0) }];
    }

    /// <summary>Blue's hero in the middle, red's to the right of it.</summary>
    private void Place(FP distance)
    {
        _arena.Play();
        _arena.HeroOf(0)->Transform2D.Position = default;
        _arena.HeroOf(1)->Transform2D.Position = new(distance, 0);
        _arena.Tick();
    }
}
