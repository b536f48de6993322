using Thornmaw.Simulation.AI;
using Xunit;

namespace Thornmaw.Simulation.Tests.Ai;

/// <summary>What single tests and actions of a brain make of a situation; whole brains are tested in <see cref="BrainTests"/>.</summary>
public sealed unsafe class IntentionTests
{
    private readonly TestArena _arena = new();
    private readonly BasicCamp _herd;
    private readonly GateData _gate;
    private readonly BossMobData _boss;
    private readonly Frame _frame;
    private readonly Character* _bot;

    public IntentionTests()
    {
        _herd = _arena.Add(new BasicCamp());
        _herd.defaultStats.mobsMaxDistance = 8;
        _gate = _arena.Add(new GateData());
        _boss = _arena.Add(new BossMobData());
        _frame = _arena.Start();
        _bot = _arena.Hero.CreateCharacter(_frame, Team.Blue);
    }

    [Theory]
    // What still stands of the enemy's base, the free spot beside it that a bot walks to, and the structure that it attacks.
    [InlineData(Team.Blue, "generator, gate, nexus", 28, 30)]
    [InlineData(Team.Blue, "gate, nexus", 18, 20)]
    [InlineData(Team.Blue, "nexus", 38, 40)]
    [InlineData(Team.Blue, "", 0, 0)]
    [InlineData(Team.Red, "generator, gate, nexus", -28, -30)]
    [InlineData(Team.Red, "gate, nexus", -18, -20)]
    [InlineData(Team.Red, "nexus", -38, -40)]
    [InlineData(Team.None, "generator, gate, nexus", 0, 0)]
    public void StructuresAreTakenInTheirOrder(Team team, string standing, int approach, int structure)
    {
        ref var all = ref _frame.Global->ObjectiveController;
        all.RedShieldGen = Build(30, "generator");
        all.BlueShieldGen = Build(-30, "generator");
        all.RedMiddleGate = Build(20, "gate");
        all.BlueMiddleGate = Build(-20, "gate");
        all.RedNexus = Build(40, "nexus");
        all.BlueNexus = Build(-40, "nexus");
        _bot->CharacterStatus.Team = team;

        Do(new SetObjectiveTarget());
        Do(new GetAIPlayerObjectiveTarget());

        var target = _frame.GetCharacter(_bot->Target);
        Assert.Equal(structure, target == null ? 0 : target->Transform2D.Position.X);
        Assert.Equal(approach, _bot->AITarget.Position.X);

        _frame.Global->ObjectiveController.BossCamp = Found(Team.None, 5, isDead: false)->EntityRef;
        Do(new GetAIPlayerObjectiveTarget());
        Assert.Equal(5, _bot->AITarget.Position.X);

        EntityRef Build(int x, string name)
        {
            var built = Put(_gate, x < 0 ? Team.Blue : Team.Red, x);
            built->CharacterStatus.IsDead = !standing.Contains(name, StringComparison.Ordinal);
            return built->EntityRef;
        }
    }

    [Fact]
    public void CampsAreChosenByOwnerAndLife()
    {
        Found(Team.Red, 3, isDead: true);
        Found(Team.None, 4, isDead: false);
        _bot->AITarget = new() { Position = new(9, 0) };
        Assert.Equal("9", Choices(new GetLocalCamp()));
        Assert.True(_bot->AITarget.IsNull);

        Found(Team.Blue, 1, isDead: false);
        Found(Team.Blue, 2, isDead: true);
        Assert.Equal("1", Choices(new GetLocalCamp()));
        Assert.Equal("3 4", Choices(new GetEnemyCamp()));
        Assert.Equal("1 3 4", Choices(new GetAnyCamp()));

        string Choices(AI.IAction action)
        {
            var chosen = new SortedSet<int>();
            for (var i = 0; i < 100; i++)
            {
                Do(action);
                chosen.Add((int)_bot->AITarget.Position.X);
            }
            return string.Join(' ', chosen);
        }
    }

    [Theory]
    [InlineData(7, true, false)]
    [InlineData(8, false, false)]
    [InlineData(9, false, true)]
    public void AMobKnowsHowFarItMayStray(int distance, bool isWithin, bool isOutside)
    {
        _bot->Owner = Found(Team.None, 0, isDead: false)->EntityRef;
        _bot->AICharacterStatus.SpawnLocation = new(20, 0);
        _bot->Transform2D.Position = new(20 + distance, 0);
        Assert.Equal((isWithin, isOutside), (Holds(new IsWithinCampRange()), Holds(new IsOutsideCampRange())));
    }

    [Fact]
    public void OnlyDeadHeroesOfTheOtherTeamAreCounted()
    {
        Put(_arena.Hero, Team.Blue, 0)->CharacterStatus.IsDead = true;
        Put(_gate, Team.Red, 0)->CharacterStatus.IsDead = true;
        Assert.False(Holds(new IsAnEnemyPlayerDead()));
        Put(_arena.Hero, Team.Red, 0)->CharacterStatus.IsDead = true;
        Assert.Equal((true, false), (Holds(new IsAnEnemyPlayerDead()), Holds(new AreEnemyPlayersDead())));
        Put(_arena.Hero, Team.Red, 0)->CharacterStatus.IsDead = true;
        Assert.True(Holds(new AreEnemyPlayersDead()));
    }

    [Theory]
    // A bot stays out of the other team's fight with a boss, but always joins one over a structure.
    [InlineData(true, Team.Red, false)]
    [InlineData(true, Team.Blue, true)]
    [InlineData(false, Team.Red, true)]
    public void FightsThatAreWorthJoining(bool isBoss, Team attackers, bool joins)
    {
        var attacked = Put(isBoss ? _boss : _gate, isBoss ? Team.None : Team.Red, 12);
        Assert.False(Holds(new IsEnemyObjectiveUnderAttack()));
        attacked->AICharacterStatus.LastDamaged = Put(_arena.Hero, attackers, 0)->EntityRef;
        Assert.Equal(joins, Holds(new IsEnemyObjectiveUnderAttack()));
    }

    private void Do(AI.IAction action) => action.Execute(Context);

    private bool Holds(ScorerBase scorer)
    {
        scorer.score = 3;
        var score = scorer.Score(Context);
        Assert.True(score == 0 || score == 3);
        return score == 3;
    }

    private AIContext Context => new() { currentFrame = _frame, self = _bot->EntityRef };

    /// <summary>Creates a character that nobody has attacked yet. A zeroed record would name an attacker.</summary>
    private Character* Put(CharacterData data, Team team, int x)
    {
        var placed = _frame.CreateCharacter();
        placed->CharacterData = data;
        placed->CharacterStatus.Team = team;
        placed->Transform2D.Position = new(x, 0);
        placed->AICharacterStatus.LastDamaged = EntityRefContainer.Null;
        return placed;
    }

    private Camp* Found(Team team, int x, bool isDead)
    {
        var camp = _frame.CreateCamp();
        camp->CampData = _herd;
        camp->CampStatus = new() { Team = team, IsDead = isDead };
        camp->Transform2D.Position = new(x, 0);
        return camp;
    }
}
