using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// The client's side of a running match: gives the session frames and input, runs the systems, delivers events to the
/// client and publishes the frames that everybody reads.
/// </summary>
public sealed partial class LockstepGame : ISessionHost
{
    private readonly RuntimeConfig _config;
    private readonly SimulationConfig _settings;
    private readonly SystemBase[] _systems = SystemSetup.CreateSystems();
    private readonly byte[] _localInput = new byte[Input.WireSize];
    private readonly EventDelivery _events;
    private readonly MapScenes _mapScenes = new();
    private Session _session = null!;
    private bool _isOver;

    public LockstepGame(RuntimeConfig config, SimulationConfig settings)
    {
        LockstepRunner.Init(force: false);
        MatchContent.Prepare();
        (RuntimeConfig, SimulationConfig) = (_config, _settings) = (config, settings);
        _events = new(settings.Session.RollbackWindow);
        IsReplay = config.GameMode == GameMode.Replay;
        IsReplayFinished = false;
        RecordReplaysEnabled = !WatchingMatch && config.GameMode == GameMode.Multiplayer;
        if (RecordReplaysEnabled)
        {
            Recording = new();
            SaveReplay.AddListener(SaveGameReplay);
        }
    }

    /// <summary>Every seat's input so far; null when this match isn't recorded.</summary>
    public InputRecording? Recording { get; }

    public FrameBase CreateFrame() => new Frame(_systems, _config, _session.DeltaTime);

    public void AssignSession(Session session) => _session = session;

    public void OnGameStart(FrameBase frame)
    {
        var start = (Frame)frame;
        var seat = _session.LocalPlayers.Count > 0 ? (PlayerRef)_session.LocalPlayers[0] : PlayerRef.None;
        LocalPlayers = [seat];
        TelemetryService.Instance?.WritePlayerEvent("SessionLocalPlayerIndices", new Dictionary<string, object?>
        {
            ["Indices"] = _session.LocalPlayers,
            ["CorrectedIndex"] = (int)seat,
        });
        RelayPlayerToLockstepPlayer = PlayerToIndex;
        LockstepPlayerToRelayPlayer = IndexToPlayer;
        start.Start();
        InvokeEvents(start);
        Frame = FramePredicted = FramePredictedPrevious = FrameVerified = start;
        LockstepCallbacks.Tell(0, static (listener, _) => listener.OnGameStart());
    }

    public ReadOnlySpan<byte> OnLocalInput(int player, out InputFlags flags)
    {
        var input = default(Input);
        flags = InputFlags.None;
        try
        {
            if (LocalInputSource.Instance.OrNothing() is { } source)
                (input, flags) = source.PollInput(player);
        }
        catch (Exception exception)
        {
            SimulationLog.Error("## Input Code Threw Exception ##");
            SimulationLog.Exception(exception);
        }
        // Other clients predict that a repeatable input continues, and would use an upgrade or killstreak in each predicted tick.
        if (input.UpgradeInput.Upgrade || input.killstreakInput.KillstreakButton)
            flags &= ~InputFlags.Repeatable;
        Input.Write(_localInput, input);
        return _localInput;
    }

    public void OnSimulate(FrameBase frame)
    {
        var match = (Frame)frame;
        try
        {
            // Each tick is verified once, with its final inputs.
            if (match.IsVerified)
                Recording?.Record(match);
            match.ReadInputs();
            match.Simulate();
        }
        catch (Exception exception)
        {
            SimulationLog.Error("## Simulation Code Threw Exception ##");
            SimulationLog.Exception(exception);
        }
    }

    public void OnSimulateFinished(FrameBase frame) => InvokeEvents((Frame)frame);

    public void OnUpdateDone()
    {
        IsReplayFinished |= _session.IsReplayFinished;
        Frame = FramePredicted = (Frame)_session.FramePredicted;
        FramePredictedPrevious = (Frame)_session.FramePredictedPrevious;
        FrameVerified = (Frame)_session.FrameVerified;
        FrameInterpolationFactor = Math.Clamp((float)_session.AccumulatedTime / Frame.DeltaTime.AsFloat, 0, 1);
        LockstepCallbacks.Tell(0, static (listener, _) => listener.OnUpdateView());
        if (_settings.LoadSceneFromMap)
            _mapScenes.Follow(FrameVerified);
    }

    public void OnChecksumError(ChecksumError error, IReadOnlyList<FrameBase> frames) => LockstepCallbacks.Tell(
        (error, frames: frames.Cast<Frame>().ToArray()),
        static (listener, news) => listener.OnChecksumError(news.error, news.frames));

    public void OnGameEnded() { }

    public void OnDestroy()
    {
        _isOver = true;
        _mapScenes.Close();
        SaveReplay.RemoveListener(SaveGameReplay);
        ClearState();
    }

    /// <summary>The member of the room that plays in the seat; null for a bot, and for somebody who has left.</summary>
    public RelayPlayer? IndexToPlayer(PlayerRef seat)
    {
        var relay = MatchServices.Relay;
        if (!seat.IsValid || relay == null)
            return null;
        if (_config.GameMode == GameMode.Local)
            return seat == 0 ? relay.LocalPlayer : null;
        var actor = _session.PlayerToActor(seat);
        return actor > 0 ? relay.CurrentRoom?.Find(actor) : null;
    }

    public PlayerRef PlayerToIndex(RelayPlayer? player)
    {
        if (player == null)
            return PlayerRef.None;
        if (_config.GameMode == GameMode.Local)
            return player.ActorNumber != -1 ? 0 : PlayerRef.None;
        return _session.ActorToPlayer(player.ActorNumber);
    }

    /// <summary>While events are delivered, <see cref="Frame"/> is the one that raised them.</summary>
    private void InvokeEvents(Frame frame)
    {
        var current = Frame;
        Frame = frame;
        _events.Deliver(frame, isLongPast: _session is { IsFarBehind: true });
        // A listener may have left the match, or even started the next one.
        if (!_isOver)
            Frame = current;
    }
}
