namespace Thornmaw.Lockstep;

/// <summary>
/// Runs a match in step with the other machines: only inputs travel, and every machine computes the same from them.
/// </summary>
public sealed class Session
{
    /// <summary>A longer pause of the program is not made up for, unless a server has gone on meanwhile.</summary>
    internal static readonly long MaxElapsed = TimeSpan.TicksPerSecond / 4;

    private static readonly long FarBehind = TimeSpan.TicksPerSecond * 5;

    private readonly ISessionHost _host;
    private readonly SessionConfig _config;
    private readonly SessionFrames _frames;
    private readonly ISessionFlow _flow;
    private long _updated;
    private bool _started;

    public Session(SessionSettings settings, ISessionHost host, ICommunicator? communicator, SessionConfig config)
    {
        (Settings, _host, _config) = (settings, host, config);
        LocalPlayer = config.Mode switch
        {
            GameMode.Local => 0,
            GameMode.Replay => -1,
            _ => config.LocalActor > 0 ? Array.IndexOf(config.Actors, config.LocalActor) : -1,
        };
        LocalPlayers = LocalPlayer < 0 ? [] : [LocalPlayer];
        host.AssignSession(this);
        _frames = new(host);
        _flow = config.Mode == GameMode.Multiplayer
            ? new PredictedInputFlow(this, _frames, host, communicator ?? throw new ArgumentNullException(nameof(communicator)), config)
            : new KnownInputFlow(this, _frames, host, config);
        _updated = settings.Time.GetTimestamp();
    }

    public SessionSettings Settings { get; }

    /// <summary>The newest frame. In a local match or a replay, it is final too.</summary>
    public FrameBase FramePredicted => _frames.Predicted;

    /// <summary>The frame before the newest one, for views that move between both.</summary>
    public FrameBase FramePredictedPrevious => _frames.Previous;

    /// <summary>The newest frame that is final.</summary>
    public FrameBase FrameVerified => _config.Mode == GameMode.Multiplayer ? _frames.Verified : _frames.Predicted;

    /// <summary>Seconds since the newest tick, for views. While the session is behind, it is a whole tick or more.</summary>
    public double AccumulatedTime => _flow.Accumulated / (double)TimeSpan.TicksPerSecond;

    /// <summary>Seconds in a tick.</summary>
    public FP DeltaTime => (FP)1 / Settings.TicksPerSecond;

    public int RollbackWindow => Settings.RollbackWindow;

    /// <summary>The player indices that this machine gives input for.</summary>
    public IReadOnlyList<int> LocalPlayers { get; }

    /// <summary>The match is well ahead of this machine, which catches up as fast as it can.</summary>
    public bool IsBehind => _flow.Accumulated > MaxElapsed;

    /// <summary>The ticks being simulated are long past, as after a rejoin.</summary>
    public bool IsFarBehind => _flow.Accumulated > FarBehind;

    public bool IsReplayFinished => _config.Mode == GameMode.Replay && _flow.Finished;

    /// <summary>The player index of a member of the relay room; none for a watcher.</summary>
    public PlayerRef ActorToPlayer(int actor) => actor > 0 ? Array.IndexOf(_config.Actors, actor) : PlayerRef.None;

    /// <summary>The member of the relay room that plays there; 0 or less for a bot.</summary>
    public int PlayerToActor(int player) => (uint)player < (uint)_config.Actors.Length ? _config.Actors[player] : 0;

    /// <summary>Simulates what is due. Call it once for every picture.</summary>
    public void Update()
    {
        if (_frames.Ended)
            return;
        var elapsed = Settings.Time.GetElapsedTime(_updated);
        _updated = Settings.Time.GetTimestamp();
        if (!_started)
        {
            _started = true;
            _frames.Start();
            elapsed = default;
        }
        _flow.Update(elapsed.Ticks);
        if (!_frames.Ended)
            _host.OnUpdateDone();
    }

    /// <summary>Ends the match. Also allowed inside a tick, which is then the last one.</summary>
    public void Destroy()
    {
        if (_frames.Ended)
            return;
        _frames.Ended = true;
        if (_started)
            _host.OnGameEnded();
        _host.OnDestroy();
    }

    /// <summary>The one of <see cref="LocalPlayers"/>; -1 when there is none.</summary>
    internal int LocalPlayer { get; }

    /// <summary>The running update has spent as much time on ticks as it may before the next picture is drawn.</summary>
    internal bool IsOverBudget => _frames.Ended || Settings.Time.GetElapsedTime(_updated) > (IsFarBehind ? Settings.FarBehindBudget : Settings.CatchUpBudget);
}
