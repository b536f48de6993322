using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Warns a player who has left the controls, tells one who was kicked for it, and notices when the relay falls silent.</summary>
public sealed partial class PlayerAFKUI : Behaviour
{
    private const float RejoinGraceSeconds = 5;

    public CanvasGroup WarnCanvas = null!;
    public CanvasGroup KickedCanvas = null!;

    private float kickBuffer;
    private bool playerKicked;

    static PlayerAFKUI() => GameLoop.WasReset += () => promptShowing = false;

    /// <summary>A rejoin is under way: from entering the room again until the match has caught up.</summary>
    public static bool promptShowing { get; set; }

    /// <summary>The match races through what has happened long ago, after a rejoin or for a late watcher.</summary>
    internal static bool IsCatchingUp => LockstepRunner.Current is { Session.IsBehind: true };

    /// <summary>For certain: an end that is only predicted may wait for a lost line.</summary>
    private static unsafe bool HasEnded => LockstepGame.FrameVerified is { } frame && frame.Global->GameController.State == GameState.Ended;

    /// <summary>Wired to the button of the notice.</summary>
    public void ConfirmKick() => BrakkaUIMediator.PlayerKickLeave.Invoke();

    protected override void OnEnabled()
    {
        this.Listen<EventOnPlayerAFKWarned>(WarnPlayer);
        this.Listen<EventOnPlayerAFKReturn>(UnwarnPlayer);
        this.Listen<EventOnPlayerAFKKicked>(KickPlayer);
    }

    protected override void OnDisabled()
    {
        // A match that ends, or is only watched, has nothing to catch up with.
        if (promptShowing)
            BrakkaUIMediator.PlayerRejoinOver.Invoke();
        promptShowing = false;
    }

    protected override void OnFrame()
    {
        if (LockstepGame.WatchingMatch || LockstepGame.RuntimeConfig is { isCampaignEnabled: true } || HasEnded)
        {
            WarnCanvas.Alpha = 0;
            StopWatching();
            Enabled = false;
            return;
        }
        if (!playerKicked)
            WatchTheConnection();
        if (LockstepGame.Running)
            KeepSeatAfterRejoin();
    }

    /// <summary>Catching up replays the time in which the player was gone, with its warning and its kick.</summary>
    private void KeepSeatAfterRejoin()
    {
        if (promptShowing && IsCatchingUp)
        {
            LocalInput.TapInputThisFrame = true;
            kickBuffer = RejoinGraceSeconds;
            return;
        }
        if (promptShowing)
        {
            (promptShowing, kickBuffer) = (false, RejoinGraceSeconds);
            BrakkaUIMediator.PlayerRejoinOver.Invoke();
        }
        if (kickBuffer <= 0)
            return;
        LocalInput.TapInputThisFrame = true;
        kickBuffer -= Clock.FrameTime;
    }

    private void WarnPlayer(EventOnPlayerAFKWarned warned)
    {
        if (promptShowing || kickBuffer > 0 || playerKicked || !IsOwn(warned.PlayerNum))
            return;
        WarnCanvas.Alpha = 1;
        Report("afkWarn");
    }

    private void UnwarnPlayer(EventOnPlayerAFKReturn returned)
    {
        if (!IsOwn(returned.PlayerNum))
            return;
        WarnCanvas.Alpha = 0;
        Report("afkUnwarn");
    }

    private void KickPlayer(EventOnPlayerAFKKicked kicked)
    {
        if (promptShowing || kickBuffer > 0 || !IsOwn(kicked.PlayerNum))
            return;
        playerKicked = true;
        StoredRoom.Forget();
        WarnCanvas.Alpha = 0;
        BrakkaUIMediator.ShowNotice(KickedCanvas);
        // What the player has earned before is still paid.
        MatchServices.Relay?.Disconnect(keepsSeat: true);
    }

    private static bool IsOwn(int seat) => !LockstepGame.WatchingMatch && LockstepGame.IsLocalPlayer(seat);

    private static void Report(string name) => PlayerTelemetry.Report(name, ("username", ViewHelper.GetLocalRuntimePlayer()?.Username));
}
