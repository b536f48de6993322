using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>
/// Tells the server what the player does. Named events go out at once and are only logged there; the events of a match
/// are queued and sent in batches, each of which makes the server look at the match and update the challenges.
/// </summary>
public sealed class TelemetryService
{
    private readonly IEventLog _log;
    private readonly List<EventContents> _events = [];
    private float _timer;
    private float? _maxTimer;

    static TelemetryService() => GameLoop.WasReset += static () => Instance = null;

    public TelemetryService(IEventLog log) => (_log, Instance) = (log, this);

    /// <summary>For code that can't have the service injected; null before the program has booted.</summary>
    public static TelemetryService? Instance { get; private set; }

    [Inject] public PlayerAccountData? PlayerAccountData { get; set; }
    [Inject] public TitleData? TitleData { get; set; }
    [Inject] public IRealtimeDatabaseService? RealtimeDatabaseService { get; set; }

    private static bool IsInCampaign => LockstepGame.Running && LockstepGame.RuntimeConfig is { isCampaignEnabled: true };

    public void WritePlayerEvent(string eventName, IReadOnlyDictionary<string, object?>? value)
    {
        if (!_log.IsOpen)
            return;
        _log.WritePlayerEvent(Request(eventName, value)).Done(rejected: static failure =>
        {
            // A lost connection is reported elsewhere, once.
            if (failure.Code() != ServiceError.ConnectionLost)
                Log.Error(failure.Report());
        });
    }

    public void WriteTitleEvent(string eventName, IReadOnlyDictionary<string, object?>? value)
    {
        if (_log.IsOpen)
            _log.WriteTitleEvent(Request(eventName, value));
    }

    public void WriteTelemEvent(string eventName, object? value) => WriteEntry(eventName, eventName, value);

    public void WriteOptionEvent(string key, object? value) => WriteEntry("options", key, value);

    /// <summary>Notes a window that was shown or hidden.</summary>
    public void AnalyzeWindowEvents(string eventName, object data)
    {
        if (eventName.Equals("header", StringComparison.OrdinalIgnoreCase))
            return;
        var request = Request(eventName, data as IReadOnlyDictionary<string, object?>);
        request.Timestamp = Clock.UtcNow;
        _log.WritePlayerEvent(request);
        AnalyticsManager.CustomEvent("WindowEvent", eventName, Clock.UtcNow.ToString("O"));
    }

    public void EnqueueChallengeEvent(string key)
    {
        if (IsInCampaign)
            return;
        EnqueueEvent(new()
        {
            EventNamespace = EventContents.ChallengeEvents,
            Name = "IncrementChallenge",
            Payload = new Dictionary<string, object?> { ["key"] = key },
        });
    }

    public void EnqueueEvent(EventContents contents)
    {
        contents.Payload = Plain(contents.Payload);
        _events.Add(contents);
    }

    /// <summary>Sends what is queued, unless the connection is cut. The callback runs at once; in a campaign match it never runs.</summary>
    public void WriteBatchEvents(Action? callback = null)
    {
        if (IsInCampaign)
            return;
        if (_events.Count > 0 && _log.IsOpen && RealtimeDatabaseService is { IsReady: true } database)
        {
            // Both travel on one ordered channel, so the script finds the batch.
            database.RootReference.Child($"GameEvents/{PlayerAccountData!.BackendId}/events").SetRawJson(Json.Write(_events));
            PromiseCloudScript.RunScript("ProcessRealtimeDatabaseEvents", MatchServices.Relay is { IsConnected: true } relay
                ? new { RelayRoomName = relay.CurrentRoom?.Name, GameSeed = LockstepGame.RuntimeConfig?.Seed }
                : new object());
            _events.Clear();
        }
        callback?.Invoke();
    }

    /// <summary>
    /// Called by every character view in every frame. Each call adds the frame's time, so the timer runs faster the more
    /// characters there are. The batch is sent in the local hero's call.
    /// </summary>
    public unsafe void TelemetryBatchProcessor(EntityRef entityRef)
    {
        if (IsInCampaign)
            return;
        _timer += Clock.FrameTime;
        _maxTimer ??= TitleData?.TelemBatchTimer ?? 20;
        if (_timer < _maxTimer || LockstepGame.Frame is not { } frame)
            return;
        var character = frame.GetCharacter(entityRef);
        if (character == null || !LockstepGame.IsLocalPlayer(character->Player))
            return;
        _timer = 0;
        WriteBatchEvents();
    }

    private static PlayerEventRequest Request(string name, IReadOnlyDictionary<string, object?>? body) => new() { EventName = name, Body = Plain(body) };

    /// <summary>A copy with fixed-point values as ordinary numbers.</summary>
    private static Dictionary<string, object?>? Plain(IReadOnlyDictionary<string, object?>? body) =>
        body?.ToDictionary(static pair => pair.Key, static pair => pair.Value is FP number ? number.AsFloat : pair.Value);

    private void WriteEntry(string eventName, string key, object? value)
    {
        if (_log.IsOpen)
            _log.WritePlayerEvent(Request(eventName, new Dictionary<string, object?> { [key] = value }));
    }
}
