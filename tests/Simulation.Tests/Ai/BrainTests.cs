using Thornmaw.Lockstep;
using Thornmaw.Simulation.AI;
using Thornmaw.Simulation.Content;
using Thornmaw.Simulation.Tests.Content;
using Xunit;

namespace Thornmaw.Simulation.Tests.Ai;

/// <summary>The brains that the game comes with, at work on the training ground.</summary>
public sealed unsafe class BrainTests
{
    private const int Second = 60;
    private const int Player = 0;

    private readonly RuntimeConfig _config;
    private readonly Frame _frame;
    private Input _input;

    public BrainTests()
    {
        SimulationLog.OnException = failure => throw new InvalidOperationException("A system failed.", failure);
        AssetDatabase.Use(ContentLoader.Load(ShippedContentTests.Read("match")));
        // One human for Blue and one bot for Red.
        var hero = AssetDatabase.Current.All.OfType<HeroData>().First();
        RuntimePlayer[] seats = [new() { CharacterData = hero, Team = Team.Blue, actorID = 1 }, new() { CharacterData = hero, Team = Team.Red, actorID = -1 }];
        _config = new RuntimeConfig
        {
            GameConfigData = AssetDatabase.Current.All.OfType<GameControllerData>().First(),
            Map = new MapLink("training-ground"),
            MapObjectivePointsData = new MapObjectivePointsDataLink("training-ground-layout"),
            Players = [seats[0], new()],
            aiPlayers = seats,
            isAIEnabled = true,
            SkipIntro = true,
        };
        _frame = new Frame(SystemSetup.CreateSystems(), _config, FP.One / Second);
        _frame.Start();
        Run(Second);
    }

    [Fact]
    public void AHeroWhosePlayerIsAwayPlaysOnAndObeysAgainWhenTouched()
    {
        var hero = HeroOf(Player);
        Run((int)(_frame.Rules.PlayerAFKWarningTime * Second) + 3 * Second);
        Assert.True(hero->AICharacterStatus.IsAI);
        Assert.NotEqual(_frame.Layout.BlueSpawnPointLocations[0].Position, hero->Transform2D.Position);

        _input = new Input { TapPing = true };
        Run(1);
        _input = default;
        Run(2 * Second);
        Assert.False(hero->AICharacterStatus.IsAI);
        Assert.Equal(FP.Zero, hero->DynamicBody.Velocity.Magnitude);
        Assert.Equal(1, Count(_frame.GetAllUtilityAIs(), brain => brain->UtilityAIData == _frame.Global->AIController.PlayerAIData));
    }

    [Fact]
    public void ABotWithANewGoalDropsItsOldPath()
    {
        var bot = HeroOf(1);
        Run(2 * Second);
        Assert.False(bot->AICharacterStatus.AIPathfindingPoints.IsNull);
        new GetSpawnLocation().Execute(new AIContext { currentFrame = _frame, self = bot->EntityRef });
        Assert.True(bot->AICharacterStatus.AIPathfindingPoints.IsNull);
    }

    [Fact]
    public void ADefenderWalksOnWhenTheAttackIsOver()
    {
        var bot = HeroOf(1);
        var generator = _frame.GetCharacter(_frame.Global->ObjectiveController.RedShieldGen);
        var place = generator->Transform2D.Position;
        // All creatures are killed, so that nothing else draws the bot away.
        var all = _frame.GetAllCharacters();
        while (all.Next())
        {
            if (all.Current->CharacterData is BaseCampMobData)
                all.Current->CharacterData.CharacterDeath(_frame, all.Current, HeroOf(Player)->EntityRef, null);
        }
        bot->Transform2D.Position = place + new FPVector2(5, 0);
        bot->DynamicBody.Velocity = default;
        bot->AITarget.Position = place;
        generator->CharacterData.CharacterDamaged(_frame, generator, HeroOf(Player)->EntityRef, 1, null, ignoreArmor: true);
        FP farthest = 0;
        for (var second = 0; second < 10; second++)
        {
            Run(Second);
            farthest = FPMath.Max(farthest, FPVector2.Distance(place, bot->Transform2D.Position));
        }
        Assert.True(farthest > 10, $"it stayed within {farthest} of the generator");
    }

    [Fact]
    public void AHurtBotThatIsShutInBreaksOut()
    {
        var bot = HeroOf(1);
        var structures = _frame.Global->ObjectiveController;
        var generator = _frame.GetCharacter(structures.BlueShieldGen);
        var gate = _frame.GetCharacter(structures.BlueMiddleGate);
        generator->CharacterData.CharacterDeath(_frame, generator, bot->EntityRef, null);
        HeroOf(Player)->Transform2D.Position = _frame.Layout.RedSpawnPointLocations[0].Position;
        bot->Transform2D.Position = gate->Transform2D.Position - new FPVector2(3, 0);
        bot->CharacterStatus.Health /= 3;
        Run(5 * Second);
        Assert.True(gate->CharacterStatus.Stats.DamageTaken > 0);
    }

    [Fact]
    public void AHurtBotGetsHealedAndComesBack()
    {
        var bot = HeroOf(1);
        bot->Transform2D.Position = new(14, -8);
        var most = bot->CharacterData.MaxHealth(_frame, bot);
        bot->CharacterStatus.Health = most / 8;
        Assert.True(RunUntil(30, () => bot->CharacterStatus.Health > most / 2), "It never got healed.");
        Assert.True(RunUntil(30, () => bot->Transform2D.Position.X < 26), "It never came back.");
    }

    [Fact]
    public void ABotLeavesHomeWhole()
    {
        var bot = HeroOf(1);
        var most = bot->CharacterData.MaxHealth(_frame, bot);
        _frame.Rules.HealZoneRegenAmount = 60;
        bot->Transform2D.Position = _frame.Layout.RedSpawnPointLocations[0].Position;
        bot->CharacterStatus.Health = most * 6 / 10;
        new GetSpawnLocation().Execute(new AIContext { currentFrame = _frame, self = bot->EntityRef });
        Run(1);
        Assert.True(bot->CharacterStatus.InHealZone);
        Assert.True(RunUntil(30, () => !bot->CharacterStatus.InHealZone), "It stays for ever.");
        Assert.Equal(most, bot->CharacterStatus.Health);
    }

    [Fact]
    public void CampMobsChaseIntrudersButNotFar()
    {
        var camp = CampAt(new(12, 11));
        var mob = _frame.GetCharacter(camp->Mobs[0]);
        var hero = HeroOf(Player);
        hero->Transform2D.Position = new(7, 10);
        Assert.True(RunUntil(5, () => mob->Target.Ref == hero->EntityRef), "It didn't mind.");
        hero->Transform2D.Position = new(-40, 10);
        Assert.True(RunUntil(5, () => mob->Target.IsNull), "It doesn't let go.");
        Assert.True(RunUntil(10, () => FPVector2.Distance(mob->Transform2D.Position, mob->AICharacterStatus.SpawnLocation) < 2), "It didn't go home.");
    }

    [Fact]
    public void PetsFollowTheirHeroAndFightWhatItFights()
    {
        var hero = HeroOf(Player);
        hero->Transform2D.Position = new(-40, 15);
        var pet = GivePet(hero);
        hero->Transform2D.Position = new(-34, 20);
        Assert.True(RunUntil(5, () => FPVector2.Distance(pet->Transform2D.Position, hero->Transform2D.Position) < 4), "It stays behind.");

        hero->Transform2D.Position = pet->Transform2D.Position = new(-15, 13);
        var mob = _frame.GetCharacter(CampAt(new(-12, 11))->Mobs[0]);
        var health = mob->CharacterStatus.Health;
        hero->Target = mob->EntityRef;
        Assert.True(RunUntil(5, () => pet->Target.Ref == mob->EntityRef && mob->CharacterStatus.Health < health), "It doesn't help.");

        var generator = _frame.GetCharacter(_frame.Global->ObjectiveController.RedShieldGen);
        hero->Transform2D.Position = pet->Transform2D.Position = mob->Transform2D.Position = generator->Transform2D.Position - new FPVector2(5, 0);
        _input = new() { TargetPrefsInput = new() { ChangedTargetingMode = true, PetTargetType = CharacterType.Objective } };
        health = generator->CharacterStatus.Health;
        Assert.True(RunUntil(5, () => generator->CharacterStatus.Health < health - 1), "Its player wants buildings attacked.");
    }

    /// <summary>The pet would run to and fro between its hero and an enemy farther away.</summary>
    [Theory]
    [InlineData(8, true)]
    [InlineData(14, false)]
    public void PetsAttackOnlyWhoeverIsNearTheirHero(int distance, bool isAttacked)
    {
        var hero = HeroOf(Player);
        var enemy = HeroOf(1);
        var pet = GivePet(hero);
        hero->Transform2D.Position = pet->Transform2D.Position = new(-30, 0);
        Assert.Equal(isAttacked, RunUntil(5, () =>
        {
            enemy->Transform2D.Position = hero->Transform2D.Position + new FPVector2(distance, 0);
            return pet->Target.Ref == enemy->EntityRef;
        }));
    }

    [Fact]
    public void BotsLearnFirstAndThenRaiseTheirAbilitiesInTurn()
    {
        var bot = HeroOf(1);
        bot->AbilityStatus.AbilityLevels = default;
        bot->AbilityStatus.AbilityLevels[1] = bot->AbilityStatus.AbilityLevels[2] = -1;
        var spent = new List<int>();
        for (var point = 0; point < 20; point++)
        {
            var before = bot->AbilityStatus.AbilityLevels;
            bot->CharacterStatus.Stats.XP = 1;
            Run(Second);
            for (var i = 0; i < 3; i++)
            {
                if (bot->AbilityStatus.AbilityLevels[i] > before[i])
                    spent.Add(i);
            }
        }

        Assert.Equal([1, 2, 1, 1, 1, 1, 0, 0, 0, 0, 2, 2, 2, 2], spent);
        Assert.True(bot->CharacterStatus.Stats.XP >= 1);
    }

    private Character* HeroOf(int seat) => _frame.GetCharacter(_frame.Global->GameController.AllPlayers[seat]);

    private Character* GivePet(Character* hero)
    {
        new CampBoostData
        {
            boostType = CampBoostType.SpawnPetBoost,
            boostReference = new CharacterDataLink("hatchling")
        }.GrantBoost(_frame, CampAt(new(12, 11)), hero);
        return _frame.GetCharacter(hero->Pets[0]);
    }

    private Camp* CampAt(FPVector2 position)
    {
        var camps = _frame.GetAllCamps();
        while (camps.Next())
        {
            if (camps.Current->Transform2D.Position == position)
                return camps.Current;
        }

        throw new ArgumentException($"There is no camp at {position}.");
    }

    private delegate bool Test(UtilityAI* brain);

    private static int Count(EntityIterator<UtilityAI> brains, Test test)
    {
        var count = 0;
        while (brains.Next())
            count += test(brains.Current) ? 1 : 0;
        return count;
    }

    private bool RunUntil(int seconds, Func<bool> done)
    {
        for (var tick = 0; tick < seconds * Second && !done(); tick++)
            Run(1);
        return done();
    }

    private void Run(int ticks)
    {
        for (var tick = 0; tick < ticks; tick++)
        {
            _frame.ReleaseEvents();
            _frame.Number++;
            _frame.SetPlayerInput(Player, _input);
            _frame.Simulate();
        }
    }
}
