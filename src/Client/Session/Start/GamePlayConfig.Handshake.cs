using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

// What the players of a match tell each other while they load it.
public sealed partial class GamePlayConfig
{
    /// <summary>Seconds between two reports of the progress.</summary>
    private const float updateRate = 0.5f;

    /// <summary>The thresholds count from here: even on a perfect line, reports are <see cref="updateRate"/> apart.</summary>
    private const int ReportMilliseconds = 600;

    private const byte ProgressEvent = 1;
    private const byte LoadedEvent = 2;

    /// <summary>Nobody waits for a player whose messages are on average so many milliseconds late.</summary>
    public int softPingThreshold = 500;

    /// <summary>Nobody waits for a player whose next message is so many milliseconds late.</summary>
    public int hardPingThreshold = 4000;

    private readonly SortedDictionary<int, PlayerLoadingTracker> playerSlots = [];
    private RelayClient? _listenedTo;
    private DateTime _now;
    private DateTime _reportDue;

    /// <summary>A player's actor number, and how far that player has loaded.</summary>
    public BrakkaAction<int, float> OnPlayerProgessUpdate { get; } = new();

    public BrakkaAction<int> OnPlayerReady { get; } = new();
    public BrakkaAction<int> OnPlayerDisconnected { get; } = new();

    /// <summary>The actor numbers of the players who haven't dropped out.</summary>
    public IEnumerable<int> ConnectedPlayers =>
        playerSlots.Where(static slot => slot.Value.readyState != ReadyState.Disconnected).Select(static slot => slot.Key);

    private void Expect(IEnumerable<int> actors)
    {
        _now = _reportDue = Clock.UtcNow;
        playerSlots.Clear();
        foreach (var actor in actors)
            playerSlots[actor] = new(_now);
        _listenedTo = MatchServices.Relay;
        _listenedTo?.EventReceived += OnEvent;
    }

    private void StopListening()
    {
        _listenedTo?.EventReceived -= OnEvent;
        _listenedTo = null;
    }

    /// <summary>Called once in every frame of the loading.</summary>
    private void KeepInTouch()
    {
        // A long frame here keeps the others' messages waiting, which mustn't count as their silence.
        _now += TimeSpan.FromSeconds(float.Min(Clock.UnscaledFrameTime, updateRate));
        if (_now < _reportDue)
            return;
        _reportDue = _now + TimeSpan.FromSeconds(updateRate);
        SendProgress(LocalProgress);
    }

    private void SendProgress(float progress)
    {
        LoadingScreen.SetOverallProgress(progress);
        Send(ProgressEvent, progress);
    }

    private void SendLoaded()
    {
        SendProgress(LocalProgress);
        Send(LoadedEvent, null);
    }

    private void Send(byte code, object? content)
    {
        if (MatchServices.Relay is { InRoom: true, IsConnectedAndReady: true } relay)
            relay.RaiseEvent(code, content, toAll: true, cached: true);
        else
            OnEvent(code, content, MatchServices.Relay?.LocalPlayer.ActorNumber ?? -1);
    }

    private void OnEvent(byte code, object? content, int sender)
    {
        if (!playerSlots.TryGetValue(sender, out var tracker))
            return;
        if (code == LoadedEvent)
        {
            (tracker.readyState, tracker.LastUTCHandshake) = (ReadyState.Ready, _now);
            OnPlayerReady.Invoke(sender);
        }
        else if (code == ProgressEvent && content is float progress and >= 0 and <= 1)
        {
            tracker.Report(progress, _now);
            OnPlayerProgessUpdate.Invoke(sender, progress);
            if (tracker.readyState == ReadyState.Loading && tracker.SmoothPing > softPingThreshold + ReportMilliseconds)
                Drop(sender, tracker);
        }
    }

    private bool IsAllConnectedReady()
    {
        var room = MatchServices.Relay?.CurrentRoom;
        foreach (var (actor, tracker) in playerSlots)
        {
            if (tracker.readyState != ReadyState.Loading)
                continue;
            var isThere = room?.Find(actor) is { IsInactive: false };
            if (isThere && (_now - tracker.LastUTCHandshake).TotalMilliseconds <= hardPingThreshold + ReportMilliseconds)
                return false;
            Drop(actor, tracker);
        }
        return true;
    }

    private void Drop(int actor, PlayerLoadingTracker tracker)
    {
        tracker.readyState = ReadyState.Disconnected;
        OnPlayerDisconnected.Invoke(actor);
    }
}
