using Thornmaw.Lockstep;
using Thornmaw.Simulation.Content;
using Xunit;

namespace Thornmaw.Simulation.Tests.Content;

/// <summary>The real arena with the game's own numbers, a Blue player and a Red one, and no bots.</summary>
internal sealed unsafe class ShippedMatch
{
    private static readonly AssetDatabase Assets = ContentLoader.Load(ShippedContentTests.Read("match"));

    public ShippedMatch(string hero = "tracker", string? killstreak = null)
    {
        SimulationLog.OnException = failure => throw new InvalidOperationException("A system failed.", failure);
        AssetDatabase.Use(Assets);
        RuntimePlayer[] players =
        [
            new() { CharacterData = Assets.Find<HeroData>(hero), Team = Team.Blue, actorID = 1 },
            new() { CharacterData = Assets.Find<HeroData>("carnotaurus"), Team = Team.Red, actorID = 2 },
        ];
        if (killstreak != null)
            players[0].KillstreakData = Assets.Find<KillstreakData>(killstreak);
        var config = new RuntimeConfig
        {
            Seed = 1,
            SkipIntro = true,
            GameMode = GameMode.Local,
            GameConfigData = Assets.Find<GameControllerData>("match-rules"),
            Map = Assets.Find<Map>("broken-canopy"),
            MapObjectivePointsData = Assets.Find<MapObjectivePointsData>("broken-canopy-layout"),
            Players = players,
            aiPlayers = players,
        };
        Frame = new(SystemSetup.CreateSystems(), config, FP.One / 60);
        Frame.Start();
        while (Frame.Global->GameController.State != GameState.Running)
            Tick();
    }

    public Frame Frame { get; }
    public Character* Player => Frame.GetCharacter(Frame.Global->GameController.AllPlayers[0]);
    public Character* Enemy => Frame.GetCharacter(Frame.Global->GameController.AllPlayers[1]);
    public Character* Generator => Frame.GetCharacter(Frame.Global->ObjectiveController.RedShieldGen);
    public Character* Nexus => Frame.GetCharacter(Frame.Global->ObjectiveController.RedNexus);
    public Camp* BossCamp => Frame.GetCamp(Frame.Global->ObjectiveController.BossCamp);

    public Killstreak* Killstreak => ReferenceMapHelper.TryGetPlayerKillstreak(Frame, Player, out var killstreak) ? killstreak : null;

    /// <summary>Where the Red player pushes the stick from now on.</summary>
    public FPVector2 EnemyStick { get; set; }

    public FP HealthLost(Character* character) => character->CharacterData.MaxHealth(Frame, character) - character->CharacterStatus.Health;

    public void Kill(Character* character) => character->CharacterData.CharacterDeath(Frame, character, Player->EntityRef, null);

    /// <summary>Fills the player's meter and presses the button.</summary>
    public void CallKillstreak(Character* target)
    {
        Killstreak->killstreakState.chargeMeter = Killstreak->killstreakBehaviour!.requirement;
        Tick(new()
        {
            killstreakInput = new() { KillstreakButton = true, target = target->EntityRef, targetLocations = new(target->Transform2D.Position.To3D(0)) },
        });
    }

    /// <summary>The player's hero learns its first special ability.</summary>
    public void LearnFirstAbility()
    {
        Player->CharacterStatus.Stats.XP = 1;
        Tick(new() { UpgradeInput = new() { Upgrade = true, AbilityNum = 1 } });
    }

    /// <summary>A press that is made during a blow comes in every other tick until the hero is free.</summary>
    public void UseFirstAbility(FPVector2 aim) =>
        Until(() => Player->AbilityStatus.SpecialAbilityCooldownTimers[0] > 0, tick => new() { Ability1 = tick % 2 == 0, AbilityAim = aim });

    public void Attack(Character* target)
    {
        // The teams have to see each other first.
        Wait(seconds: 0.5);
        Player->Target = target->EntityRef;
        Tick(new() { Ability0 = true });
    }

    /// <summary>Has a hero walk as a bot does, but without a brain that could change its mind.</summary>
    public void Send(Character* hero, FPVector2 from, FPVector2 to)
    {
        hero->Transform2D.Position = from;
        hero->AICharacterStatus.IsAI = true;
        (hero->AITarget.IsNull, hero->AITarget.Position) = (false, to);
    }

    public void Wait(double seconds)
    {
        for (var tick = 0; tick < seconds * 60; tick++)
            Tick();
    }

    /// <param name="press">The player's input in each tick.</param>
    public void Until(Func<bool> condition, Func<int, Input>? press = null)
    {
        for (var tick = 0; !condition(); tick++)
        {
            Assert.True(tick < 600, "It hasn't happened within ten seconds.");
            Tick(press?.Invoke(tick) ?? default);
        }
    }

    public void Tick(Input input = default)
    {
        Frame.ReleaseEvents();
        Frame.Number++;
        Frame.SetPlayerInput(0, input);
        Frame.SetPlayerInput(1, new Input { Movement = EnemyStick });
        Frame.Simulate();
    }
}
