using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client.DevScenes;

/// <summary>Fills every banner and feed of the HUD at once, again and again, to see that the fight stays in view.</summary>
internal sealed class BusyHud : Behaviour
{
    private const float EverySeconds = 2.5f;

    protected override void OnFirstFrame() => Repeat(EverySeconds, Speak);

    private static void Speak()
    {
        if (CharacterView.GetLockstepGameState() != GameState.Running || Objects.Find<AlertFeed>() is not { } alerts)
            return;
        KillNotificationManager.QueueKillMessage.Invoke("Thunderlizard 99", "Moonmoth", Team.Red);
        NotificationMessageManager.QueueMessage.Invoke(new(player: 1, portraitIndex: 1, redTeam: false, "emote_hello"));
        NotificationMessageManager.QueueMessage.Invoke(new(player: 3, portraitIndex: 0, redTeam: true, "emote_nice"));
        alerts.SendAlert("Thunderlizard 99 used Satellite Cannon", isGood: false);
        alerts.SendAlert("Your team has been healed!", isGood: true);
        alerts.SendAlert("RED BASE GATE DESTROYED", isGood: true);
        alerts.SendAlert("Your base is under attack!", isGood: false);
    }
}
