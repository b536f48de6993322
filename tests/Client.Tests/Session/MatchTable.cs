using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Lockstep.Tests.Session;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Thornmaw.Simulation.Tests;
using Xunit;

namespace Thornmaw.Client.Tests;

/// <summary>A small match with a fresh engine, a relay and a record of all telemetry.</summary>
internal sealed class MatchTable : IDisposable
{
    private ServiceCore? _core;

    public MatchTable(int humans = 1, GameMode mode = GameMode.Local, HeroData? hero = null)
    {
        GameLoop.Reset();
        if (hero != null)
            Arena.Add(hero);
        for (var i = 0; i < humans; i++)
            Arena.AddPlayer(i % 2 == 0 ? Team.Blue : Team.Red, hero);
        Arena.Start();
        // The arena of the simulation's own tests takes every fault for a failure; here they go to the log.
        LockstepRunner.Init(force: true);
        Arena.Config.GameMode = mode;
        Client = new ServiceClient(ServerRoute.InProcess(() => _core));
        MatchServices.Relay = Client.Relay;
        _ = new TelemetryService(Notes);
        Log.Written += Write;
    }

    public TestArena Arena { get; } = new();
    public ServiceClient Client { get; }
    public PlayerNotes Notes { get; } = new();
    public ManualTime Time { get; } = new();
    public List<string> Logged { get; } = [];

    public SimulationConfig Settings => new() { Session = new() { Time = Time } };

    public void Run(int frames)
    {
        for (var i = 0; i < frames; i++)
        {
            GameLoop.Step(0.016f);
            Time.Pass(TimeSpan.FromMilliseconds(16));
        }
    }

    /// <summary>Signs in to a server inside this process and opens a room for the match.</summary>
    public void GoOnline(int? places)
    {
        var content = ServerContent.Read(AssetDatabase.Current);
        // The server lets a player play only an owned skin.
        var hero = Arena.Config.Players![0].CharacterData.Guid!;
        content.AddCatalogue("VirtualGoods", [new() { ItemId = hero, ItemClass = "Skin", CustomData = $$"""{"heroId":"{{hero}}"}""" }]);
        content.Start.Items = [hero];
        _core = new(new() { Content = content });
        // The first attempt to connect, made before there was a server, has failed.
        Client.Dispatch();
        Client.Accounts.SignIn(new() { Kind = CredentialKind.Device, Credential = "the secret of an installation", CreateAccount = true },
            _ => { }, error => Assert.Fail(error.Report));
        Until(() => Client.Accounts.IsSignedIn);
        Client.Relay.Connect();
        Until(() => Client.Relay.IsConnectedAndReady);
        if (places is not { } maxPlayers)
            return;
        Client.Relay.JoinOrCreateRoom("Casual Game 7", new RoomOptions { MaxPlayers = maxPlayers });
        Until(() => Client.Relay.InRoom);
    }

    /// <summary>Runs in real time until the condition holds.</summary>
    public void Until(Func<bool> condition)
    {
        for (var i = 0; i < 30_000 && !condition(); i++)
        {
            Client.Dispatch();
            GameLoop.Step(0.002f);
            Thread.Sleep(1);
        }
        Assert.True(condition());
    }

    public void Dispose()
    {
        Log.Written -= Write;
        LockstepRunner.Current.OrNothing()?.Shutdown();
        MatchServices.Relay = null;
        LockstepGame.IsSpectator = false;
        Client.Disconnect();
        _core?.Dispose();
        // Emptied, because a game that boots next reads its own content only when there is none.
        AssetDatabase.Use(new([]));
        GameLoop.Reset();
    }

    private void Write(LogLevel level, string text, object? context) => Logged.Add(text);
}

internal sealed class PlayerNotes : IEventLog
{
    public List<(string Name, IReadOnlyDictionary<string, object?> Body)> Written { get; } = [];
    public bool IsOpen => true;

    public Promise WritePlayerEvent(PlayerEventRequest request)
    {
        Written.Add((request.EventName, request.Body ?? []));
        return Promise.Resolved();
    }

    public Promise WriteTitleEvent(PlayerEventRequest request) => Promise.Resolved();
}

/// <summary>Walks and attacks in every tick, or throws when it is broken.</summary>
internal sealed class FirmHand : LocalInputSource
{
    public int Polls { get; private set; }
    public bool IsBroken { get; set; }
    public bool Upgrades { get; set; }

    public override (Input Input, InputFlags Flags) PollInput(int player)
    {
        Polls++;
        if (IsBroken)
            throw new InvalidOperationException("broken hand");
        return (new() { Ability0 = true, Movement = new(1, 0), UpgradeInput = new() { Upgrade = Upgrades } }, InputFlags.Repeatable);
    }
}
