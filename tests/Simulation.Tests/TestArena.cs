using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests;

/// <summary>
/// A small battlefield made in code: an empty square with both teams' spawn points on its left and right side. Change
/// what the test is about, then start it.
/// </summary>
internal sealed unsafe class TestArena
{
    private readonly List<AssetObject> _assets = [];

    public TestArena()
    {
        Rules = Add(new GameControllerData
        {
            PlayerAFKWarningTime = 1000,
            PlayerAFKTimeout = 2000,
            StartingPlayerRespawnTime = 5,
            RespawnTimeAddedPerMinute = 2,
            MaxPlayerRespawnTime = 30,
            AssistTimeout = 10,
            VisionUpdateRate = FP.Parse("0.2"),
            VisionAfterDeathDuration = 3,
            BeginHealthRegenTime = 5,
            UpgradeStats = new() { MaxAbilityLevel = 4 },
        });
        Tier = Add(new TieringData { SpecialAbilitiesEnabled = true, KillstreaksEnabled = true });
        Map = Add(new Map { WorldExtent = 50 });
        Layout = Add(new MapObjectivePointsData
        {
            SpawnConfig = Tier,
            PlayerXPMultiplier = 1,
            BotsXPMultiplier = 1,
            BlueSpawnPointLocations = [At(-20, 0), At(-20, 3), At(-20, -3)],
            RedSpawnPointLocations = [At(20, 0), At(20, 3), At(20, -3)],
        });
        Hero = Add(new HeroData
        {
            Mass = 1,
            defaultStats = new()
            {
                MaxHealth = 100,
                Speed = 5,
                ViewRange = 12,
                AccelerationRate = 5,
                DecelerationRate = 5,
                ShapeConfig = ShapeConfig.Circle(FP.Half),
            },
        });
        Config = new RuntimeConfig { Seed = 1, SkipIntro = true, GameMode = GameMode.Local };
    }

    public GameControllerData Rules { get; }
    public MapObjectivePointsData Layout { get; }
    public TieringData Tier { get; }
    public Map Map { get; }
    public HeroData Hero { get; }
    public RuntimeConfig Config { get; }
    public FP TickLength { get; set; } = FP.One / 60;
    public Frame Frame { get; private set; } = null!;

    /// <summary>What each seat does in the coming ticks.</summary>
    public Input[] Inputs { get; } = new Input[Globals.inputSize];

    /// <summary>Gives the asset a name under which others can refer to it.</summary>
    public T Add<T>(T asset) where T : AssetObject
    {
        asset.Name = typeof(T).Name + _assets.Count;
        asset.Guid = asset.Name;
        _assets.Add(asset);
        return asset;
    }

    /// <summary>Puts a human hero into the next seat.</summary>
    public RuntimePlayer AddPlayer(Team team, HeroData? hero = null)
    {
        var player = new RuntimePlayer { CharacterData = hero ?? Hero, Team = team, actorID = Config.MaxPlayers + 1 };
        Config.Players = [.. Config.Players ?? [], player];
        Config.aiPlayers = [.. Config.aiPlayers ?? [], player];
        return player;
    }

    /// <summary>Makes the frame that the match starts from; nothing has run yet.</summary>
    public Frame Start()
    {
        // A match survives a failing system. A test shouldn't.
        SimulationLog.OnException = failure => throw new InvalidOperationException("A system failed.", failure);
        AssetDatabase.Use(new AssetDatabase(_assets));
        Config.GameConfigData = Rules;
        Config.MapObjectivePointsData = Layout;
        Config.Map = Map;
        Frame = CreateFrame();
        Frame.Start();
        return Frame;
    }

    public Frame CreateFrame() => new(SystemSetup.CreateSystems(), Config, TickLength);

    /// <summary>Starts the match and runs it until play begins.</summary>
    public Frame Play()
    {
        Start();
        for (var tick = 0; tick < 1000 && Frame.Global->GameController.State != GameState.Running; tick++)
            Tick();
        Assert.Equal(GameState.Running, Frame.Global->GameController.State);
        return Frame;
    }

    public void Tick(int times = 1)
    {
        for (var tick = 0; tick < times; tick++)
        {
            Frame.ReleaseEvents();
            Frame.Number++;
            for (var seat = 0; seat < Inputs.Length; seat++)
                Frame.SetPlayerInput(seat, Inputs[seat]);
            Frame.Simulate();
        }
    }

    /// <summary>The hero of a seat.</summary>
    public Character* HeroOf(int seat) => Frame.GetCharacter(Frame.Global->GameController.AllPlayers[seat]);

    public static ObjectivePoint At(int x, int y) => new() { Position = new(x, y) };

    /// <summary>The events of the last tick of one class, the oldest first.</summary>
    public T[] Raised<T>() where T : SimulationEvent
    {
        var found = new List<T>();
        for (var raised = Frame.EventsHead; raised != null; raised = raised.Next)
            if (raised is T wanted)
                found.Insert(0, wanted);
        return [.. found];
    }
}
