using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests.Ai;

/// <summary>A row of way points, ten apart, with the boss's home in the middle and a way around it.</summary>
public sealed unsafe class PathfindingTests
{
    private const int Bend = 7;

    private readonly TestArena _arena = new();
    private readonly Frame _frame;
    private readonly Character* _hero;

    public PathfindingTests()
    {
        var paths = _arena.Add(new PathfindingData
        {
            Nodes =
            [
                .. Enumerable.Range(0, 7).Select(i => new PathNode
                {
                    ID = i,
                    Position = new(i * 10 - 30, 0),
                    Neighbors = [.. new[] { i - 1, i + 1 }.Where(next => next is >= 0 and < 7), .. i is 2 or 4 ? new[] { Bend } : []],
                    isCenterBossArea = i == 3,
                }),
                new PathNode { ID = Bend, Position = new(0, 20), Neighbors = [2, 4] },
                new PathNode { ID = Bend + 1, Position = new(0, 40) },
            ],
        });
        _arena.Layout.PathfindingData = paths;
        _frame = _arena.Play();
        _hero = _arena.Hero.CreateCharacter(_frame, Team.Blue);
        _hero->AICharacterStatus.AIPathfindingPoints.IsNull = true;
    }

    [Theory]
    [InlineData(-29, -31, "-30 -30 -30 -30 -30")]
    [InlineData(-30, -10, "-20 -10 -10 -10 -10")]
    [InlineData(30, -30, "20 10 0 -10 -20")]
    public void TheNextFiveWayPointsAreKept(int from, int to, string expected)
    {
        Assert.Equal(expected, string.Join(' ', Find(from, to).Select(point => point.X)));
        Assert.False(_hero->AICharacterStatus.AIPathfindingPoints.IsNull);
    }

    [Theory]
    [InlineData("the boss lives", 20)]
    [InlineData("the boss is dead", 0)]
    [InlineData("the hero is after the boss", 0)]
    public void HeroesWalkAroundALivingBoss(string situation, int highest)
    {
        var camp = _frame.CreateCamp();
        camp->CampStatus.IsDead = situation == "the boss is dead";
        camp->Transform2D.Position = new(0, 1);
        _frame.Global->ObjectiveController.BossCamp = camp->EntityRef;
        _hero->AITarget.Position = situation == "the hero is after the boss" ? camp->Transform2D.Position : default;
        Assert.Equal(highest, Find(-20, 20).Max(point => point.Y));
    }

    /// <summary>The last way point has been reached and no new path is found: the next tick has to look again.</summary>
    [Theory]
    [InlineData(2, false)]
    [InlineData(5, true)]
    public void AUsedUpPathIsForgottenWhenNoNewOneIsFound(int reached, bool forgotten)
    {
        Find(-30, 30);
        ref var path = ref _hero->AICharacterStatus.AIPathfindingPoints;
        path.PathIndex = reached;
        PathfindingHelper.FindPath(_frame, _hero, new(0, 40), new(30, 0));
        Assert.Equal(forgotten, path.IsNull);
        Assert.Equal(forgotten ? 0 : reached, path.PathIndex);
    }

    [Fact]
    public void BotsAdvanceMoreOftenThanTheyFallBack()
    {
        var steps = new int[5];
        for (var i = 0; i < 10_000; i++)
            steps[PriorityPointHelper.NextWeight(_frame, new PriorityPoint { BlueTeamWeight = 2, RedTeamWeight = 2 }, Team.Blue, constant: 10)]++;
        Assert.InRange(steps[1], 2200, 2600);
        Assert.InRange(steps[2], 3100, 3500);
        Assert.InRange(steps[3], 4100, 4500);
        Assert.Equal(3, PriorityPointHelper.NextWeight(_frame, new PriorityPoint { BlueTeamWeight = 4 }, Team.Blue, 10));
        Assert.Equal(1, PriorityPointHelper.NextWeight(_frame, new PriorityPoint { BlueTeamWeight = 0 }, Team.Blue, 10));
    }

    private FPVector2[] Find(int from, int to)
    {
        PathfindingHelper.FindPath(_frame, _hero, new(from, 0), new(to, 0));
        ReadOnlySpan<FPVector2> points = _hero->AICharacterStatus.AIPathfindingPoints.Points;
        return points.ToArray();
    }
}
