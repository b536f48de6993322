using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests.Characters;

public sealed unsafe class RewardTests
{
    private readonly TestArena _arena = new();

    public RewardTests()
    {
        foreach (var team in new[] { Team.Blue, Team.Red, Team.Red, Team.Red })
            _arena.AddPlayer(team);
        _arena.Rules.UpgradeStats.KilledHeroAwardPoints = 5;
        _arena.Rules.UpgradeStats.KilledHeroSharedAwardPoints = 2;
    }

    [Fact]
    public void HelpersOfTheLastSecondsShareAKill()
    {
        var frame = _arena.Play();
        Character* victim = _arena.HeroOf(0), killer = _arena.HeroOf(1), helper = _arena.HeroOf(2), late = _arena.HeroOf(3);
        frame.Global->GameController.GameTimer = 100;
        Hurt(late);
        frame.Global->GameController.GameTimer = 101;
        Hurt(helper);
        frame.Global->GameController.GameTimer = 110;
        victim->CharacterStatus.Health = 1;
        Hurt(killer);

        // Each began play with one point.
        Assert.Equal((1 + 5 - 2, 1 + 2, 1), (Points(killer), Points(helper), Points(late)));
        Assert.Equal((0, 1, 0), (Assists(killer), Assists(helper), Assists(late)));
        Assert.Equal<EntityRef>(helper->EntityRef, _arena.Raised<EventOnCharacterAssist>().Single().Character);
        Assert.Equal(3, victim->CharacterStatus.Stats.DamageTaken);

        void Hurt(Character* attacker) => victim->CharacterData.CharacterDamaged(frame, victim, attacker->EntityRef, 1, null, false);
        static int Points(Character* hero) => (int)hero->CharacterStatus.Stats.XP;
        static int Assists(Character* hero) => hero->CharacterStatus.Stats.Assists;
    }

    [Fact]
    public void ACreatureThatKillsAHeroLearnsNothing()
    {
        var mob = _arena.Add(new CampMobData { Mass = 1, defaultStats = _arena.Hero.defaultStats });
        var frame = _arena.Play();
        Character* killer = mob.CreateCharacter(frame, Team.None), victim = _arena.HeroOf(0);
        victim->CharacterData.CharacterDamaged(frame, victim, killer->EntityRef, 1000, null, true);
        Assert.Equal((1, 0), (killer->CharacterStatus.Stats.Kills, (int)killer->CharacterStatus.Stats.XP));
    }

    [Fact]
    public void WhoeverDiesOfAFireThatNobodyLitHasKilledNobody()
    {
        var frame = _arena.Play();
        var victim = _arena.HeroOf(0);
        victim->CharacterStatus.HealthStatusEffect = new() { Value = 1000, Duration = 1 };
        _arena.Tick(60);
        Assert.True(victim->CharacterStatus.IsDead);
        Assert.Equal((0, 1), (victim->CharacterStatus.Stats.Kills, (int)victim->CharacterStatus.Stats.XP));
    }

    [Fact]
    public void PlayersLearnAndRaiseAbilitiesUpToTheLimit()
    {
        var frame = _arena.Play();
        var hero = _arena.HeroOf(0);
        frame.Signals.OnGrantUpgradePoints(hero->EntityRef, FP.Parse("3.5"));
        var wish = new Input { UpgradeInput = new() { Upgrade = true, AbilityNum = 1 } };
        var levels = new List<int>();
        for (var i = 0; i < 6; i++)
        {
            _arena.Inputs[0] = wish;
            _arena.Tick();
            levels.Add(hero->AbilityStatus.AbilityLevels[1]);
            Assert.Single(_arena.Raised<EventOnCharacterAppliedUpgrade>());
        }
        // One point at the start and 3.5 more pay for four levels, from "not learned" to the highest.
        Assert.Equal([0, 1, 2, 3, 3, 3], levels);
        Assert.Equal((4, FP.Half), (hero->CharacterStatus.Stats.Level, hero->CharacterStatus.Stats.XP));
        Assert.False(hero->AbilityStatus.SpecialAbilityLocked[0]);
        Assert.True(hero->AbilityStatus.SpecialAbilityLocked[1]);

        foreach (var number in new[] { -1, 3, int.MinValue })
        {
            wish.UpgradeInput.AbilityNum = number;
            _arena.Inputs[0] = wish;
            _arena.Tick();
            Assert.Empty(_arena.Raised<EventOnCharacterAppliedUpgrade>());
        }
    }

    [Fact]
    public void WithoutSpecialAbilitiesTheBasicAttackGrowsByItself()
    {
        _arena.Tier.SpecialAbilitiesEnabled = false;
        _arena.Layout.BotsXPMultiplier = FP.Half;
        var frame = _arena.Play();
        var hero = _arena.HeroOf(0);
        hero->AICharacterStatus.IsAI = true;
        frame.Signals.OnGrantUpgradePoints(hero->EntityRef, 6);
        Assert.Equal((2, FP.FromRaw(2 << 16)), (hero->AbilityStatus.AbilityLevels[0], hero->CharacterStatus.Stats.XP));
    }

    [Fact]
    public void AFinishingMoveHoldsTheKillerAndHealsItAtTheEnd()
    {
        var move = _arena.Add(new FatalityData
        {
            HealthGainedByFatality = 20,
            AttackSequenceData = new() { StopMovement = true, StopDuration = 1, RampUpDuration = FP.Half, AttackDuration = FP.Half },
        });
        var frame = _arena.Play();
        Character* killer = _arena.HeroOf(1);
        killer->CharacterStatus.Health = 50;
        frame.Signals.OnCharacterUseFatality(killer->EntityRef, _arena.HeroOf(0)->EntityRef, move);
        Assert.True(killer->AbilityStatus.AbilityUseLocked && killer->AbilityStatus.AbilityLockingMovement);
        _arena.Tick(30);
        frame.Signals.OnCharacterUseFatality(killer->EntityRef, _arena.HeroOf(0)->EntityRef, move);

        _arena.Tick(35);
        Assert.Equal(70, killer->CharacterStatus.Health);
        Assert.True(killer->AbilityStatus.AbilityUseLocked);
        _arena.Tick(30);
        Assert.Equal(90, killer->CharacterStatus.Health);
        Assert.False(killer->AbilityStatus.AbilityUseLocked);
        Assert.False(frame.GetAllFatalities().Next());
    }

    [Fact]
    public void APetKillsForItsOwnerAndFallsWithItWithoutAFatality()
    {
        var petData = _arena.Add(new PetMobData { Mass = 1, defaultStats = _arena.Hero.defaultStats });
        var bite = _arena.Add(new MeleeAbilityData { Fatality = _arena.Add(new FatalityData()) });
        var frame = _arena.Play();
        Character* owner = _arena.HeroOf(0), victim = _arena.HeroOf(1), pet = petData.CreateCharacter(frame, Team.Blue);
        (owner->Pets[0], pet->Owner) = (pet->EntityRef, owner->EntityRef);

        victim->CharacterData.CharacterDamaged(frame, victim, pet->EntityRef, 1, null, true);
        victim->CharacterData.CharacterDamaged(frame, victim, pet->EntityRef, 1000, null, true);
        Assert.Equal((1, 0, 1 + 5), (owner->CharacterStatus.Stats.Kills, owner->CharacterStatus.Stats.Assists, (int)owner->CharacterStatus.Stats.XP));

        owner->CharacterData.CharacterDeath(frame, owner, _arena.HeroOf(2)->EntityRef, bite);
        Assert.True(pet->CharacterStatus.IsDead);
        Assert.Single(_arena.Raised<EventOnFatalityUsed>());
    }
}
