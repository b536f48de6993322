using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests.Abilities;

public sealed unsafe class AbilityUseTests
{
    [Fact]
    public void OfThreeButtonsOnlyTheSecondSpecialAbilityCounts()
    {
        var arena = new AbilityArena(Melee(range: 12)).Play();
        arena.Match.Inputs[AbilityArena.User] = new() { Ability0 = true, Ability1 = true, Ability2 = true };
        arena.Match.Tick();
        var status = arena[AbilityArena.User]->AbilityStatus;
        Assert.Equal((false, false, true), (
            status.BasicAbilityCooldownTimer > 0, status.SpecialAbilityCooldownTimers[0] > 0, status.SpecialAbilityCooldownTimers[1] > 0));
        Assert.Single(arena.Match.Raised<EventOnAbilityUsed>());
    }

    public static TheoryData<string> Hindrances => ["unlearned", "cooling down", "busy", "unable to move"];

    [Theory]
    [MemberData(nameof(Hindrances))]
    public void WhoIsNotReadyDoesNothing(string hindrance)
    {
        var arena = new AbilityArena(Melee(range: 12)).Play();
        var user = arena[AbilityArena.User];
        switch (hindrance)
        {
            case "unlearned":
                user->AbilityStatus.SpecialAbilityLocked[0] = true;
                break;
            case "cooling down":
                user->AbilityStatus.SpecialAbilityCooldownTimers[0] = 1;
                break;
            case "busy":
                (user->AbilityStatus.AbilityUseLocked, user->AbilityStatus.AbilityUseLockedTimer) = (true, 1);
                break;
            default:
                user->CharacterStatus.MovementStatusEffect = new() { Duration = 1 };
                break;
        }
        arena.Press(default);
        Assert.False(arena.Frame.GetAllAbilities().Next());
        Assert.Null(user->QueuedAbility.Ref);
    }

    [Fact]
    public void WhoeverStrikesFromBrushIsSeen()
    {
        var arena = new AbilityArena(Melee(range: 12)).Play();
        arena.Match.Rules.BrushAttackRevealTime = 1;
        arena[AbilityArena.User]->VisionStatus.InBrush = true;
        arena.Press(default);
        Assert.True(arena[AbilityArena.User]->VisionStatus.RevealTimer > 0);
    }

    [Fact]
    public void ATargetOutOfRangeIsApproachedAndThenStruck()
    {
        var arena = new AbilityArena(Melee(range: 2)).Play();
        arena[AbilityArena.Ally]->Transform2D.Position = new(0, 5);
        arena.Press(default);
        var (user, target) = (AbilityArena.User, AbilityArena.Enemy);
        Assert.False(arena.Frame.GetAllAbilities().Next());
        Assert.True(arena[user]->AbilityStatus.SpecialAbilityCooldownTimers[0] <= 0);

        arena.Match.Tick(90);
        Assert.Equal(90, arena[target]->CharacterStatus.Health);
        Assert.True(arena[user]->Transform2D.Position.X >= 3);
        Assert.True(arena[user]->AbilityStatus.SpecialAbilityCooldownTimers[0] > 0);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AfterASingleAttackOnlyABotKeepsItsTarget(bool isBot)
    {
        var arena = new AbilityArena(Melee(range: 12)).Play();
        var user = arena[AbilityArena.User];
        user->AICharacterStatus.IsAI = isBot;
        arena.Frame.Signals.OnCharacterUseAbility(user->EntityRef, arena.Ability, 1, default);
        Assert.True(arena.Frame.GetAllAbilities().Next());
        Assert.Equal(!isBot, user->Target.IsNull);
        Assert.Null(user->QueuedAbility.Ref);
    }

    [Fact]
    public void FollowUpsStrikeTheSameTargetLaterAndLeaveTheQueueAlone()
    {
        var main = Melee(range: 12);
        var arena = new AbilityArena(main);
        var followUp = arena.Match.Add(Melee(range: 12));
        main.levelBasedStatsData![0].AdditionalAttacks = [new() { AbilityData = followUp, ActivationDelay = FP.Half }];
        arena.Play();

        arena.Press(default);
        var user = arena[AbilityArena.User];
        Assert.Null(user->QueuedAbility.Ref);
        Assert.True(user->Target.IsNull);
        arena.Match.Tick(3);
        Assert.Equal(90, arena[AbilityArena.Enemy]->CharacterStatus.Health);
        // An enemy who comes nearer in the meantime doesn't become the target.
        arena[AbilityArena.FarEnemy]->Transform2D.Position = new(0, 2);
        arena.Match.Tick(30);
        Assert.Equal(80, arena[AbilityArena.Enemy]->CharacterStatus.Health);
        Assert.Equal(100, arena[AbilityArena.FarEnemy]->CharacterStatus.Health);
    }

    [Fact]
    public void AFinishingMoveHoldsItsUserUntilItIsOver()
    {
        var ability = Melee(range: 12);
        ability.AttackSequenceData.RecoveryDuration = FP.Parse("0.1");
        ability.levelBasedStatsData![0].Damage = 200;
        var arena = new AbilityArena(ability);
        ability.Fatality = arena.Match.Add(new FatalityData { AttackSequenceData = new() { AttackDuration = 1 } });
        arena.Play();
        arena.Press(default);
        arena.Match.Tick(50);
        Assert.True(arena[AbilityArena.User]->AbilityStatus.AbilityUseLocked);
        arena.Match.Tick(20);
        Assert.False(arena[AbilityArena.User]->AbilityStatus.AbilityUseLocked);
    }

    [Fact]
    public void AShotEndsWithTheFirstOfTwoEnemiesThatItTouchesAtOnce()
    {
        var shot = new ProjectileAbilityData
        {
            Skillshot = true,
            ProjectileLevelBasedStatsData = [new() { Speed = 20 }],
            levelBasedStatsData = [LevelBasedStatsData.Empty with { Damage = 10, Range = 12, ShapeConfig = ShapeConfig.Circle(2) }],
        };
        var arena = new AbilityArena(shot).Play();
        arena[AbilityArena.Enemy]->Transform2D.Position = new(5, 1);
        arena[AbilityArena.FarEnemy]->Transform2D.Position = new(5, -1);
        arena[AbilityArena.Ally]->Transform2D.Position = new(-5, 0);
        Assert.Equal(["enemy"], arena.Use(new(1, 0)));
    }

    private static MeleeAbilityData Melee(int range) => new()
    {
        levelBasedStatsData = [LevelBasedStatsData.Empty with { Damage = 10, Range = range, Cooldown = 5 }],
    };
}
