using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests.Ai;

/// <summary>A Blue hunter in the middle of an open field, and whomever a test puts around it.</summary>
public sealed unsafe class TargetingTests
{
    private readonly TestArena _arena = new();
    private readonly Dictionary<string, CharacterData> _kinds;
    private readonly Frame _frame;
    private readonly Character* _hunter;

    public TargetingTests()
    {
        var small = _arena.Hero.defaultStats;
        var large = small with { MaxHealth = 900 };
        _kinds = new()
        {
            ["hero"] = _arena.Hero,
            ["giant"] = _arena.Add(new HeroData { Mass = 1, defaultStats = large }),
            ["pet"] = _arena.Add(new PetMobData { Mass = 1, defaultStats = small }),
            ["boss"] = _arena.Add(new BossData { Mass = 1, defaultStats = small }),
            ["boss mob"] = _arena.Add(new BossMobData { Mass = 1, defaultStats = small }),
            ["protector"] = _arena.Add(new ProtectorData { Mass = 1, defaultStats = small }),
            ["camp mob"] = _arena.Add(new CampMobData { Mass = 1, defaultStats = small }),
            ["gate"] = _arena.Add(new GateData { defaultStats = small }),
        };
        _arena.Map.StaticColliders =
        [
            new() { Layer = Layers.Wall, Position = new(0, 10), Shape = ShapeConfig.Box(6, 1) },
            new() { Layer = Layers.Brush, Position = new(0, -10), Shape = ShapeConfig.Box(6, 1) },
        ];
        _frame = _arena.Start();
        _hunter = Put("hero", Team.Blue, 0, 0);
    }

    [Fact]
    public void TheClosestLivingEnemyIsChosenAndTheLowerSlotAmongEquals()
    {
        var far = Put("hero", Team.Red, 12, 0);
        var near = Put("hero", Team.Red, 8, 0);
        Put("hero", Team.Red, -8, 0);
        Put("hero", Team.Blue, 2, 0);
        Assert.Equal(near->EntityRef, Choice());
        near->Transform2D.Position.X = 20;
        far->Transform2D.Position.X = 3;
        Assert.Equal(far->EntityRef, Choice());
        far->CharacterStatus.IsDead = true;
        Assert.NotEqual(far->EntityRef, Choice());
    }

    [Theory]
    // Sight reaches 19 beyond the edges of both bodies, half a unit each.
    [InlineData("19.9", true, true)]
    [InlineData("20.1", true, false)]
    [InlineData("5", false, false)]
    public void EnemiesHaveToBeInReachAndSeenByTheTeam(string distance, bool seen, bool found)
    {
        var enemy = Put("hero", Team.Red, 0, 0);
        enemy->Transform2D.Position.X = FP.Parse(distance);
        enemy->VisionStatus.VisibleToBlueTeam = seen;
        Assert.Equal(found, Choice() != EntityRef.None);
    }

    [Theory]
    [InlineData(TargetingPriority.Closest, 4)]
    [InlineData(TargetingPriority.LowestHealth, 8)]
    [InlineData(TargetingPriority.LowestPercentHealth, 12)]
    public void PreferencesDecideAmongEnemies(TargetingPriority preference, int chosenAt)
    {
        Put("hero", Team.Red, 4, 0)->CharacterStatus.Health = 90;
        Put("hero", Team.Red, 8, 0)->CharacterStatus.Health = 60;
        Put("giant", Team.Red, 12, 0)->CharacterStatus.Health = 100;
        _hunter->CharacterTargeting.TargetingPriority = preference;
        Assert.Equal(chosenAt, _frame.GetCharacter(Choice())->Transform2D.Position.X);
    }

    [Theory]
    [InlineData("hero, boss, boss mob, protector, camp mob, gate", "hero", "hero")]
    [InlineData("boss, boss mob, protector, camp mob, gate", "boss", "boss")]
    [InlineData("boss mob, protector, camp mob, gate", "protector", "boss mob")]
    [InlineData("camp mob, gate", "camp mob", "camp mob")]
    [InlineData("gate", "gate", "gate")]
    public void BotsPreferHeroesThenTheLargerCreaturesAndYoungOnesLeaveTheBossAlone(string around, string young, string grown)
    {
        var distance = 15;
        foreach (var kind in around.Split(", "))
            Put(kind, Team.Red, distance--, 0)->CharacterStatus.Team = Team.Red;
        _hunter->AICharacterStatus.IsAI = true;
        _hunter->CharacterStatus.Stats.Level = 3;
        Assert.Same(_kinds[young], _frame.GetCharacter(Choice())->CharacterData);
        _hunter->CharacterStatus.Stats.Level = 4;
        Assert.Same(_kinds[grown], _frame.GetCharacter(Choice())->CharacterData);
    }

    [Fact]
    public void ALivingPetStandsInForItsHeroTheYoungerFirst()
    {
        var hero = Put("hero", Team.Red, 5, 0);
        for (var i = 0; i < 2; i++)
            hero->Pets[i] = Put("pet", Team.Red, 8, i)->EntityRef;
        Assert.Equal(hero->Pets[1].Ref, Choice());
        _frame.GetCharacter(hero->Pets[1])->CharacterStatus.IsDead = true;
        Assert.Equal(hero->Pets[0].Ref, Choice());
        _frame.GetCharacter(hero->Pets[0])->CharacterStatus.IsDead = true;
        Assert.Equal(hero->EntityRef, Choice());
    }

    [Theory]
    // Beside its hero, far from it, and behind the wall.
    [InlineData(6, 0, 9, 0, true)]
    [InlineData(6, 0, 12, 0, false)]
    [InlineData(5, 11, 2, 13, false)]
    public void OnlyAPetOnGuardDrawsAPlayersHeroOnItselfWhileBotsTakeAny(int heroX, int heroY, int petX, int petY, bool isOnGuard)
    {
        var hero = Put("hero", Team.Red, heroX, heroY);
        var pet = Put("pet", Team.Red, petX, petY);
        hero->Pets[0] = pet->EntityRef;
        hero->Pets[1].IsNull = true;
        pet->CharacterStatus.CannotBeAttacked = true;
        Assert.Equal(isOnGuard ? pet->EntityRef : hero->EntityRef, Choice());
        _hunter->AICharacterStatus.IsAI = true;
        Assert.Equal(pet->EntityRef, Choice());
    }

    [Fact]
    public void TheWeakestIsFoundAmongTheStrongest()
    {
        Put("hero", Team.Red, 4, 0)->CharacterStatus.Health = 1400;
        var weakest = Put("hero", Team.Red, 8, 0);
        weakest->CharacterStatus.Health = 1200;
        _hunter->CharacterTargeting.TargetingPriority = TargetingPriority.LowestHealth;
        Assert.Equal(weakest->EntityRef, Choice());
    }

    [Theory]
    // What stands between the two, and whether the hunter sees over it, and can strike through it.
    [InlineData("nothing", true, true)]
    [InlineData("wall", false, false)]
    [InlineData("brush", false, true)]
    [InlineData("revealed in brush", true, true)]
    [InlineData("enemy gate", true, false)]
    [InlineData("own gate", true, true)]
    [InlineData("hero", true, true)]
    public void ObstaclesStopEyesAndBlowsEachInTheirWay(string obstacle, bool sees, bool strikes)
    {
        var enemy = Put("hero", Team.Red, 0, 0);
        enemy->Transform2D.Position = obstacle switch
        {
            "wall" => new(0, 14),
            "brush" or "revealed in brush" => new(0, -14),
            _ => new(10, 0),
        };
        enemy->VisionStatus.RevealTimer = obstacle == "revealed in brush" ? 1 : 0;
        if (obstacle.EndsWith("gate", StringComparison.Ordinal) || obstacle == "hero")
        {
            var between = Put("hero", Team.Blue, 5, 0);
            between->DynamicBody.Layer = obstacle switch { "enemy gate" => Layers.RedGate, "own gate" => Layers.BlueGate, _ => Layers.RedHero };
        }

        Assert.Equal(sees, TargetingHelper.CharacterCanSeeTarget(_frame, _hunter, enemy, 18, targetingCheck: false));
        Assert.Equal(strikes, TargetingHelper.CharacterCanSeeTarget(_frame, _hunter, enemy, 18, targetingCheck: true));
    }

    private EntityRef Choice()
    {
        var chosen = TargetingHelper.GetTarget(_frame, _hunter);
        return chosen.IsNull ? EntityRef.None : chosen.Ref;
    }

    private Character* Put(string kind, Team team, int x, int y)
    {
        var data = _kinds[kind];
        var character = data is GateData ? _frame.CreateCharacter() : data.CreateCharacter(_frame, team);
        character->CharacterData = data;
        character->Transform2D.Position = new FPVector2(x, y);
        character->VisionStatus.VisibleToBlueTeam = character->VisionStatus.VisibleToRedTeam = true;
        return character;
    }
}
