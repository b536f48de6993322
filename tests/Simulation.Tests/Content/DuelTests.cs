using Thornmaw.Lockstep;
using Thornmaw.Simulation.Content;
using Xunit;

namespace Thornmaw.Simulation.Tests.Content;

/// <summary>Checks what players are told of abilities and killstreaks, with the game's own numbers, in duels.</summary>
public sealed unsafe class DuelTests
{
    private const int Second = 60;
    private const int Attacker = 0;
    private const int Victim = 1;

    /// <summary>How much older a player's picture of the match is than the tick that hears the press.</summary>
    private const int LateTicks = 3;

    private readonly Input[] _inputs = [new() { TapPing = true }, new() { TapPing = true }];
    private Frame _frame = null!;

    [Theory]
    [InlineData("tracker", 1, 4)]
    [InlineData("tracker", 1, 7)]
    [InlineData("carnotaurus", 1, 7)]
    [InlineData("carnotaurus", 2, 4)]
    [InlineData("duskraptor", 1, 4)]
    [InlineData("scientist", 2, 5)]
    public void WhatIsMeantToCatchSomebodyCatchesWhoeverRunsAway(string hero, int special, int distance)
    {
        Begin(hero, "dilophosaurus");
        var attacker = HeroOf(Attacker);
        var victim = HeroOf(Victim);
        attacker->AbilityStatus.SpecialAbilityLocked[special - 1] = false;
        attacker->AbilityStatus.AbilityLevels[special] = 0;
        attacker->Transform2D.Position = new(-20, 0);
        victim->Transform2D.Position = new(-20 + distance, 0);
        victim->DynamicBody.Velocity = new(7, 0);
        _inputs[Victim].Movement = new(1, 0);
        _inputs[Attacker].AbilityAim = AimOfATap(((HeroData)attacker->CharacterData).SpecialAbilities[special - 1].Instance!, distance);
        Run(LateTicks);

        if (special == 1)
            _inputs[Attacker].Ability1 = true;
        else
            _inputs[Attacker].Ability2 = true;
        Assert.True(IsHurtWithin(2));
    }

    [Theory]
    [InlineData("hunter-drone")]
    [InlineData("bomb-run")]
    public void AnAntiAirBatteryBringsDownWhateverComesBeforeItsBombFalls(string vehicle)
    {
        foreach (var x in (int[])[-48, -20, 0, 20, 48])
        {
            Begin("tracker", "tracker", vehicle, "anti-air");
            HeroOf(Victim)->Transform2D.Position = new(x, 4);
            Call(Victim);
            Run(Second);
            Call(Attacker);
            Assert.False(IsHurtWithin(15), $"{vehicle} struck at {x}.");
        }
    }

    /// <summary>An area is put where the two bodies would touch, everything else goes straight ahead.</summary>
    private FPVector2 AimOfATap(AbilityData ability, int distance)
    {
        if (ability is not (AOEAbilityData { PinnedToCenter: false } or MovementAbilityData { MovementAbilityType: MovementAbilityType.Jump }))
            return new(1, 0);
        var gap = distance - HeroOf(Attacker)->DynamicBody.Shape.CircleRadius - HeroOf(Victim)->DynamicBody.Shape.CircleRadius;
        return new(FPMath.Min(gap / ability.GetStatsForLevel(0).Range, 1), 0);
    }

    private void Call(int seat)
    {
        ReferenceMapHelper.TryGetPlayerKillstreak(_frame, HeroOf(seat), out var killstreak);
        killstreak->killstreakState.chargeMeter = killstreak->killstreakBehaviour.requirement;
        _inputs[seat].killstreakInput = new()
        {
            KillstreakButton = true,
            target = HeroOf(Victim)->EntityRef,
            targetLocations = new(HeroOf(Victim)->Transform2D.Position.To3D(0)),
        };
        Run(1);
        _inputs[seat].killstreakInput = default;
        Assert.True(killstreak->killstreakState.active);
    }

    private bool IsHurtWithin(int seconds)
    {
        for (var tick = 0; tick < seconds * Second; tick++)
        {
            Run(1);
            if (HeroOf(Victim)->CharacterStatus.Stats.DamageTaken > 0)
                return true;
        }

        return false;
    }

    private void Begin(string attacker, string victim, string? attackersKillstreak = null, string? victimsKillstreak = null)
    {
        SimulationLog.OnException = failure => throw new InvalidOperationException("A system failed.", failure);
        AssetDatabase.Use(ContentLoader.Load(ShippedContentTests.Read("match")));
        RuntimePlayer[] seats = [Seat(Team.Blue, attacker, attackersKillstreak, 1), Seat(Team.Red, victim, victimsKillstreak, 2)];
        _frame = new Frame(SystemSetup.CreateSystems(), new RuntimeConfig
        {
            GameConfigData = AssetDatabase.Current.All.OfType<GameControllerData>().First(),
            Map = new MapLink("broken-canopy"),
            MapObjectivePointsData = new MapObjectivePointsDataLink("broken-canopy-layout"),
            Players = seats,
            aiPlayers = seats,
            SkipIntro = true,
        }, FP.One / Second);
        _frame.Start();
        Run(Second);
    }

    private static RuntimePlayer Seat(Team team, string hero, string? killstreak, int number) => new()
    {
        CharacterData = new CharacterDataLink(hero),
        KillstreakData = killstreak == null ? default : new KillstreakDataLink(killstreak),
        Team = team,
        actorID = number,
    };

    private Character* HeroOf(int seat) => _frame.GetCharacter(_frame.Global->GameController.AllPlayers[seat]);

    private void Run(int ticks)
    {
        for (var tick = 0; tick < ticks; tick++)
        {
            _frame.ReleaseEvents();
            _frame.Number++;
            for (var seat = 0; seat < _inputs.Length; seat++)
                _frame.SetPlayerInput(seat, _inputs[seat]);
            _frame.Simulate();
        }
    }
}
