using Thornmaw.Engine;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Backend;

public sealed class TelemetryTests : OnlineGame
{
    private const string BatchScript = "ProcessRealtimeDatabaseEvents";

    [Fact]
    public void AnAbilityUsedInAMatchMovesItsChallengeWhileTheMatchRuns()
    {
        SignIn();
        Account.OnChallengeProgressChanged.AddListener(progress => Trace.Add($"{progress.Key} in week {progress.Week}: {progress.Amount}"));
        Get<GamePlayConfig>().LoadsLand = false;
        Windows.WindowShow(MenuWindows.Matchmaking);
        Until(static () => CharacterView.GetLockstepGameState() == GameState.Running, 90);
        Seconds(1);
        Tap(Key.U);
        Tap(Key.Digit2);
        Seconds(0.5f);
        Tap(Key.Q);

        Until(() => Trace.Contains("abilityUsed in week 1: 1"));
    }

    [Fact]
    public void ABatchWaitsOutACutAndIsSentOnce()
    {
        SignIn();
        var (telemetry, connection) = (Get<TelemetryService>(), Get<ServerConnection>());
        telemetry.EnqueueChallengeEvent("danced");
        connection.Client.CutLine();
        Until(() => !connection.IsSignedIn);
        telemetry.WriteBatchEvents(() => Trace.Add("called back"));
        Until(() => connection.IsSignedIn);
        telemetry.WriteBatchEvents();
        telemetry.WriteBatchEvents(() => Trace.Add("called back"));

        Assert.Equal((1, 1, 2), (Server.CountRequests("danced"), Server.CountRequests(BatchScript), Trace.Count));
    }
}
