using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Holds the session of the running match and moves it on every frame.</summary>
public sealed class LockstepRunner : Behaviour
{
    private static bool _initialised;

    /// <summary>The runner of the running match.</summary>
    public static LockstepRunner? Current { get; private set; }

    public Session? Session { get; private set; }

    /// <summary>
    /// Starts a match. Every machine has to bring an equal configuration; that of a replay comes with it.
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
            if (!relay.InRoom)
                throw new InvalidOperationException("Can't start networked game when not in a room");
            if (config.MaxPlayers != relay.MaxPlayers)
                throw new InvalidOperationException("Less RuntimePlayer instances provided on RuntimeConfig than MaxPlayers set on room");
        }
        if (config.GameMode == GameMode.Replay && MatchServices.LoadReplay is { } load)
            config = load(replayId, config);

        var holder = new SceneObject("LockstepRunner");
        holder.KeepAcrossScenes();
        Current = holder.AddComponent<LockstepRunner>();
        try
        {
            Current.Open(config, settings ?? new());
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

    /// <summary>Lets the simulation speak through the engine's log. Done once, unless forced.</summary>
    public static void Init(bool force)
    {
        if (_initialised && !force)
            return;
        _initialised = true;
        SimulationLog.OnInfo = text => Log.Information(text);
        SimulationLog.OnWarning = text => Log.Warning(text);
        SimulationLog.OnError = text => Log.Error(text);
        SimulationLog.OnException = exception => Log.Exception(exception);
    }

    private void Open(RuntimeConfig config, SimulationConfig settings)
    {
        var relay = MatchServices.Relay;
        var host = new LockstepGame(config, settings);
        try
        {
            Session = new(
                settings.Session,
                host,
                config.GameMode == GameMode.Multiplayer ? relay!.OpenSession() : null,
                new()
                {
                    Mode = config.GameMode,
                    Actors = config.GetActors(),
                    LocalActor = relay?.LocalPlayer.ActorNumber ?? 0,
                    Replay = config.Replay,
                });
        }
        catch
        {
            host.OnDestroy();
            throw;
        }
    }

    protected override void OnFrame() => Session?.Update();

    protected override void OnDestroyed()
    {
        Session?.Destroy();
        Session = null;
    }
}
