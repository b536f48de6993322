using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Lockstep.Tests.Session;
using Thornmaw.Simulation;
using Thornmaw.Simulation.Tests;

namespace Thornmaw.Client.Tests;

/// <summary>A small match with a fresh engine, a relay and somebody who takes notes.</summary>
internal sealed class MatchTable : IDisposable
{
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
        MatchServices.Relay = Relay;
        MatchServices.Telemetry = Notes;
        Log.Written += Write;
    }

    public TestArena Arena { get; } = new();
    public FakeRelay Relay { get; } = new();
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

    public void Dispose()
    {
        Log.Written -= Write;
        LockstepRunner.Current.OrNothing()?.Shutdown();
        (MatchServices.Relay, MatchServices.Telemetry, MatchServices.LoadReplay) = (null, null, null);
        LockstepGame.IsSpectator = false;
        GameLoop.Reset();
    }

    private void Write(LogLevel level, string text, object? context) => Logged.Add(text);
}

internal sealed class FakeRelay : IRelay
{
    public bool IsConnected { get; set; } = true;
    public bool InRoom { get; set; } = true;
    public string RoomName => "Casual Game 7";
    public int MaxPlayers { get; set; }
    public IRelayPlayer LocalPlayer { get; set; } = new Member(1);
    public IReadOnlyList<IRelayPlayer> Players { get; set; } = [new Member(1), new Member(2)];
    public ICommunicator? Session { get; set; }
    public ICommunicator OpenSession() => Session ?? throw new InvalidOperationException("no session");

    public sealed record Member(int ActorNumber) : IRelayPlayer
    {
        public string NickName => $"player {ActorNumber}";
    }
}

internal sealed class PlayerNotes : IPlayerEvents
{
    public List<(string Name, IReadOnlyDictionary<string, object?> Body)> Written { get; } = [];
    public void WritePlayerEvent(string eventName, IReadOnlyDictionary<string, object?> value) => Written.Add((eventName, value));
}

/// <summary>A hand that presses the first ability in every tick, or can't even do that.</summary>
internal sealed class FirmHand : LocalInputSource
{
    public int Polls { get; private set; }
    public bool IsBroken { get; set; }

    public override (Input Input, InputFlags Flags) PollInput(int player)
    {
        Polls++;
        if (IsBroken)
            throw new InvalidOperationException("broken hand");
        return (new() { Ability0 = true, Movement = new(1, 0) }, InputFlags.Repeatable);
    }
}
