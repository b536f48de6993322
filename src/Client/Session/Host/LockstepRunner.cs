using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Holds the session of the running match, and updates it every frame.</summary>
public sealed class LockstepRunner : Behaviour
{
    private static bool _initialised;

    private SimulationConfig _settings = new();
    private RuntimeConfig? _awaiting;
    private bool _hasPublished;

    /// <summary>The runner of the running match.</summary>
    public static LockstepRunner? Current { get; private set; }

    public Session? Session { get; private set; }

    /// <summary>Why the match that this runner waited for will never begin.</summary>
    public Exception? Failure { get; private set; }

    /// <summary>
    /// Starts a match. In a relay room, it begins when the master's configuration has arrived, which replaces this one. A replay
    /// brings its own.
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
        }
        if (config is { GameMode: GameMode.Replay, Replay: null })
            LockstepReplay.LoadReplay(replayId, ref config);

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
    /// Sends the simulation's messages to the engine's log. This is done once, unless forced. Only informational messages,
    /// of which bots write many, are switched on or off at every call, depending on the log's level.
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
        if (_awaiting is { } config)
            AwaitMatch(config);
        Session?.Update();
    }

    /// <summary>Until the match begins, whichever player is the master publishes the configuration.</summary>
    private void AwaitMatch(RuntimeConfig config)
    {
        if (MatchServices.Relay is not { InRoom: true } relay)
        {
            (_awaiting, Failure) = (null, new InvalidOperationException("The room was lost before its match began."));
        }
        else if (relay.Match is { } match)
        {
            _awaiting = null;
            try
            {
                Open(PublishedConfiguration.Read(match.Configuration, config), match.Inputs);
            }
            catch (InvalidDataException unreadable)
            {
                Failure = unreadable;
            }
        }
        else if (relay.IsMasterClient && !_hasPublished)
        {
            _hasPublished = true;
            relay.StartMatch(config.GetActors(), PublishedConfiguration.Write(config), refusal =>
            {
                if (relay.Match == null)
                    Failure = new InvalidOperationException($"The server refused to start the match: {refusal.Message}");
            });
        }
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
        LockstepGame.IsSpectator = false;
        LockstepReplay.Unload();
    }
}
