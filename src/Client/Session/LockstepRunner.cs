using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Holds the session of the running match and moves it on every frame.</summary>
public sealed class LockstepRunner : Behaviour
{
    private static bool _initialised;

    private SimulationConfig _settings = new();
    private RuntimeConfig? _awaiting;

    /// <summary>The runner of the running match.</summary>
    public static LockstepRunner? Current { get; private set; }

    public Session? Session { get; private set; }

    /// <summary>
    /// Starts a match. In a relay room the master's configuration counts, and the match begins when it has arrived; that of
    /// a replay comes with the replay.
    /// </summary>
    public static void StartGame(RuntimeConfig config, string replayId = "", SimulationConfig? settings = null)
    {
        if (Current.IsAlive())
            throw new InvalidOperationException("LockstepRunner already exists, please call Shutdown on the existing one to start a game");
        var relay = MatchServices.Relay;
        if (config.GameMode == GameMode.Multiplayer)
        {
            if (relay is not { IsConnected: true })
                throw new InvalidOperationException("Not connected to relay");
            if (relay.CurrentRoom is not { } room)
                throw new InvalidOperationException("Can't start networked game when not in a room");
            if (config.MaxPlayers != room.MaxPlayers)
                throw new InvalidOperationException("Less RuntimePlayer instances provided on RuntimeConfig than MaxPlayers set on room");
            if (relay is { IsMasterClient: true, Match: null })
                relay.StartMatch(config.GetActors(), PublishedConfiguration.Write(config));
        }
        if (config.GameMode == GameMode.Replay && MatchServices.LoadReplay is { } load)
            config = load(replayId, config);

        var holder = new SceneObject("LockstepRunner");
        holder.KeepAcrossScenes();
        Current = holder.AddComponent<LockstepRunner>();
        Current._settings = settings ?? new();
        if (config.GameMode == GameMode.Multiplayer)
        {
            Current._awaiting = config;
            return;
        }
        try
        {
            Current.Open(config, null);
        }
        catch
        {
            Current.Shutdown();
            throw;
        }
    }

    public void Shutdown()
    {
        Current = null;
        SceneObject.Destroy();
    }

    /// <summary>
    /// Lets the simulation speak through the engine's log. Done once, unless forced; only whether anybody reads what bots
    /// think is asked each time, because those texts are many.
    /// </summary>
    public static void Init(bool force)
    {
        SimulationLog.OnInfo = Log.MinimumLevel <= LogLevel.Information ? text => Log.Information(text) : null;
        if (_initialised && !force)
            return;
        _initialised = true;
        SimulationLog.OnWarning = text => Log.Warning(text);
        SimulationLog.OnError = text => Log.Error(text);
        SimulationLog.OnException = exception => Log.Exception(exception);
    }

    protected override void OnFrame()
    {
        if (_awaiting is { } config && MatchServices.Relay?.Match is { } match)
        {
            _awaiting = null;
            Open(PublishedConfiguration.Read(match.Configuration, config), match.Inputs);
        }
        Session?.Update();
    }

    private void Open(RuntimeConfig config, ICommunicator? inputs)
    {
        var host = new LockstepGame(config, _settings);
        try
        {
            Session = new(_settings.Session, host, inputs, new()
            {
                Mode = config.GameMode,
                Actors = config.GetActors(),
                LocalActor = MatchServices.Relay?.LocalPlayer.ActorNumber ?? 0,
                Replay = config.Replay,
            });
        }
        catch
        {
            host.OnDestroy();
            throw;
        }
    }

    protected override void OnDestroyed()
    {
        Session?.Destroy();
        Session = null;
    }
}
