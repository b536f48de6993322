using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests.Characters;

public sealed unsafe class DamageTests
{
    private readonly TestArena _arena = new();
    private readonly ProjectileAbilityData _shot;
    private readonly PetMobData _pet;
    private readonly Frame _frame;
    private readonly Character* _blue;
    private readonly Character* _red;

    public DamageTests()
    {
        _arena.AddPlayer(Team.Blue);
        _arena.AddPlayer(Team.Red);
        _arena.Rules.UpgradeStats.KilledHeroAwardPoints = 3;
        _shot = _arena.Add(new ProjectileAbilityData());
        _pet = _arena.Add(new PetMobData { Mass = 1, defaultStats = new() { MaxHealth = 10, Speed = 4 } });
        _frame = _arena.Play();
        _blue = _frame.GetCharacter(_frame.Global->GameController.AllPlayers[0]);
        _red = _frame.GetCharacter(_frame.Global->GameController.AllPlayers[1]);
        _frame.ReleaseEvents();
    }

    [Theory]
    [InlineData("10", 3, "7")]
    [InlineData("2", 5, "0.1")]
    [InlineData("0.05", 5, "0.05")]
    public void ArmourTakesOffItsAmountButNeverTheWholeHit(string hit, int armor, string dealt)
    {
        _arena.Hero.defaultStats.Armor = armor;
        Hurt(_blue, _red, FP.Parse(hit));
        Assert.Equal(100 - FP.Parse(dealt), _blue->CharacterStatus.Health);
    }

    [Fact]
    public void AHundredthOfHealthIsDeath()
    {
        var deadly = 5 - FP.Parse("0.01");
        _blue->CharacterStatus.Health = 5;
        Hurt(_blue, _red, deadly - FP.Parse("0.01"));
        Assert.False(_blue->CharacterStatus.IsDead);
        _blue->CharacterStatus.Health = 5;
        Hurt(_blue, _red, deadly);
        Assert.True(_blue->CharacterStatus.IsDead);

        var (death, damage) = (_arena.Raised<EventOnCharacterDeath>().Single(), _arena.Raised<EventOnCharacterDamaged>()[^1]);
        Assert.Equal<EntityRef>(_red->EntityRef, death.Sender);
        Assert.Equal(deadly, damage.Damage);
        Assert.Equal((1, 1), (_red->CharacterStatus.Stats.Kills, _blue->CharacterStatus.Stats.Deaths));
        Assert.Equal(1 + 3, _red->CharacterStatus.Stats.XP);

        _frame.ReleaseEvents();
        Hurt(_blue, _red, 5);
        Assert.Null(_frame.EventsHead);
    }

    [Fact]
    public void AttackAdvantagesAndWeakeningsChangeTheDamage()
    {
        // Even a human's hit on a bot counts with the human's own advantage.
        _arena.Config.Players![1].ProfileStatBoosts.AttackMod = 50;
        _blue->AICharacterStatus.IsAI = true;
        _red->CharacterStatus.AttackStatusEffect = new() { Value = 1, Duration = 1 };
        Hurt(_blue, _red, 10);
        Assert.Equal(100 - 10 * (2 + 50 * FP.FromRaw(655)), _blue->CharacterStatus.Health);

        _red->CharacterStatus.AttackStatusEffect.Value = -3;
        Hurt(_blue, _red, 10);
        Assert.Equal(100 - 10 * (2 + 50 * FP.FromRaw(655)), _blue->CharacterStatus.Health);
    }

    [Fact]
    public void AHealEndsSlowsAndNeverExceedsFullHealth()
    {
        _blue->CharacterStatus.MovementStatusEffect = new() { Value = FP.Half, Duration = 9 };
        Hurt(_blue, _blue, -10);
        Assert.Equal(100, _blue->CharacterStatus.Health);
        Assert.Equal(0, _arena.Raised<EventOnCharacterDamaged>().Single().Damage);
        Assert.Equal(1, _blue->CharacterStatus.MovementStatusEffect.Value);
    }

    [Fact]
    public void DamageOverTimeSpreadsEvenlyAndThenStops()
    {
        _arena.Hero.defaultStats.Armor = 5;
        Strike(_blue, _red, new() { OnHitEffects = [new() { Type = PassiveType.DOT, Value = 15, Duration = 2 }] });
        _arena.Tick(60);
        Assert.InRange(_blue->CharacterStatus.Health, FP.Parse("94.9"), FP.Parse("95.1"));
        _arena.Tick(65);
        Assert.InRange(_blue->CharacterStatus.Health, FP.Parse("89.9"), FP.Parse("90.1"));
        Assert.Equal(0, _blue->CharacterStatus.HealthStatusEffect.Duration);
    }

    [Fact]
    public void EffectsReachTheSideThatTheyAreMeantFor()
    {
        var stats = new LevelBasedStatsData
        {
            Damage = 10,
            ImpactForce = 20,
            OnHitEffects =
            [
                new() { Type = PassiveType.Heal, Value = 4, IsFriendly = true },
                new() { Type = PassiveType.SpeedMultiplier, Value = FP.Half, Duration = 1 },
            ],
        };
        _blue->CharacterStatus.Health = 50;
        Strike(_blue, _blue, stats);
        Assert.Equal(54, _blue->CharacterStatus.Health);
        Assert.False(_blue->CharacterStatus.BeingKnockedBack);

        Strike(_blue, _red, stats);
        Assert.Equal(44, _blue->CharacterStatus.Health);
        Assert.Equal(FP.Half, _blue->CharacterStatus.MovementStatusEffect.Value);
        // The victim is pushed in the shot's direction, wherever it was going.
        Assert.Equal(new FPVector2(0, 20), _blue->DynamicBody.Velocity);

        _blue->CharacterStatus.CannotBeAttacked = true;
        Strike(_blue, _red, stats);
        Assert.Equal(44, _blue->CharacterStatus.Health);
    }

    [Theory]
    [InlineData(0, 5)]
    [InlineData(10, 25)]
    [InlineData(20, 30)]
    public void DeathsCostMoreTimeAsTheMatchGoesOn(int minutes, int seconds) =>
        Assert.Equal(seconds, HeroData.GetRespawnTime(_arena.Rules, minutes * 60));

    [Fact]
    public void AHeroReturnsToItsPlaceWhole()
    {
        _blue->Transform2D.Position = new(3, 3);
        Hurt(_blue, _red, 100);
        Assert.False(_blue->DynamicBody.Enabled);
        _arena.Tick(5 * 60 - 2);
        Assert.True(_blue->CharacterStatus.IsDead);
        _arena.Tick(4);
        Assert.False(_blue->CharacterStatus.IsDead);
        Assert.True(_blue->DynamicBody.Enabled);
        Assert.Equal(100, _blue->CharacterStatus.Health);
        Assert.Equal(_arena.Layout.BlueSpawnPointLocations[0].Position, _blue->Transform2D.Position);
    }

    [Fact]
    public void APetKeepsUpWithItsHeroDiesWithItAndKillsInItsName()
    {
        var pet = _pet.CreateCharacter(_frame, Team.Red);
        pet->Owner = _red->EntityRef;
        _red->Pets[0] = pet->EntityRef;
        Assert.Equal(5, _pet.Speed(_frame, pet));

        Hurt(_blue, pet, 100);
        Assert.Equal<EntityRef>(_red->EntityRef, _arena.Raised<EventOnCharacterDeath>().Single().Sender);
        Assert.Equal(1, _red->CharacterStatus.Stats.Kills);
        Assert.True(_red->CharacterStatus.Stats.XP >= 3);

        Hurt(_red, _blue, 100);
        Assert.True(pet->CharacterStatus.IsDead);
    }

    private void Hurt(Character* victim, Character* attacker, FP value) =>
        victim->CharacterData.CharacterDamaged(_frame, victim, attacker->EntityRef, value, null, ignoreArmor: false);

    private void Strike(Character* victim, Character* attacker, LevelBasedStatsData stats)
    {
        _shot.levelBasedStatsData = [stats];
        var ability = _frame.CreateAbility();
        ability->AbilityData = _shot;
        ability->Sender = attacker->EntityRef;
        ability->DynamicBody.Velocity = new(0, 3);
        _frame.Signals.OnCharacterHit(victim->EntityRef, ability->EntityRef);
        _frame.DestroyAbility(ability);
    }
}
