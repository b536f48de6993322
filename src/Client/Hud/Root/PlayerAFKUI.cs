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

    /// <summary>The match is fast-forwarding through its past, after a rejoin or for a spectator who came late.</summary>
    internal static bool IsCatchingUp => LockstepRunner.Current is { Session.IsBehind: true };

    /// <summary>Read from the verified frame: a lost connection may still hold up an end that is only predicted.</summary>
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
        // Ends a rejoin that is still under way: this match has nothing left to catch up with.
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

    /// <summary>Catching up replays the player's absence, for which the player must not be warned or kicked now.</summary>
    private void KeepSeatAfterRejoin()
    {
        if (promptShowing)
            SilenceThePast();
        // Until the server's first answer is here, the match stands in its setup and doesn't know yet how far behind it is.
        if (promptShowing && (IsCatchingUp || CharacterView.GetLockstepGameState() == GameState.Setup))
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

    /// <summary>The cries and fanfares of minutes have begun within a moment, and would now be heard all at once.</summary>
    private static void SilenceThePast()
    {
        foreach (var source in Objects.FindAll<AudioSource>())
        {
            if (!source.Loop && source.Route == Mixers.Effects)
                source.Stop();
        }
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
        // Keeps the seat, so that the player is still paid for what was earned before.
        MatchServices.Relay?.Disconnect(keepsSeat: true);
    }

    private static bool IsOwn(int seat) => !LockstepGame.WatchingMatch && LockstepGame.IsLocalPlayer(seat);

    private static void Report(string name) => PlayerTelemetry.Report(name, ("username", ViewHelper.GetLocalRuntimePlayer()?.Username));
}
