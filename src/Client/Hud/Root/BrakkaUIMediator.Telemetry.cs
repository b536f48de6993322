namespace Thornmaw.Client;

// What the server is told about a match while it runs.
public sealed partial class BrakkaUIMediator
{
    private static unsafe float GameSeconds => LockstepGame.Frame is { } frame ? frame.Global->GameController.GameTimer.AsFloat : 0;

    /// <summary>Sends an event at once, whatever the kind of match.</summary>
    public void WritePlayerEventToPlaystream(string eventName, Dictionary<string, object?> body) => TelemetryService.WritePlayerEvent(eventName, Signed(body));

    protected override void OnFocus(bool focused)
    {
        if (!focused)
            ReportWhilePlaying("FocusChangeWhileInMatch");
    }

    /// <summary>Queues an event for the next batch, in a match that counts for challenges.</summary>
    private void SendPlayerEvent(string eventName, Dictionary<string, object?> body)
    {
        if (LockstepGame.RuntimeConfig is { hasChallengeProgress: true })
            TelemetryService.EnqueueEvent(new() { Name = eventName, Payload = Signed(body) });
    }

    private void ReportForceQuit() => ReportWhilePlaying("ForceQuitWhileInMatch");

    private void ReportWhilePlaying(string eventName)
    {
        if (LockstepGame.Running && MatchServices.Relay is { IsConnected: true })
            WritePlayerEventToPlaystream(eventName, DescribeMatch());
    }

    private Dictionary<string, object?> DescribeMatch() => new()
    {
        ["username"] = ViewHelper.GetLocalRuntimePlayer()?.Username,
        ["duration"] = GameSeconds,
        ["GameSeed"] = View.room.GameSeed,
        ["RelayRoomName"] = View.room.RoomName,
    };

    private Dictionary<string, object?> Signed(Dictionary<string, object?> body)
    {
        body.TryAdd("PlayerName", PlayerAccountData.DisplayName);
        body.TryAdd("BackendId", PlayerAccountData.BackendId);
        return body;
    }
}
