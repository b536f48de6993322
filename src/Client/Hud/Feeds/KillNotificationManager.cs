using System.Collections;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Shows who has defeated whom, one banner at a time, with a star for each fallen hero of the victim's team.</summary>
public sealed unsafe class KillNotificationManager : Behaviour
{
    private const string BannerClip = "KillNotification";

    /// <summary>Seconds that each banner stays.</summary>
    public float messageDuration = 2.5f;

    public Text killerText = null!;
    public Text killedText = null!;
    public Image Star1 = null!;
    public Image Star2 = null!;
    public Image Star3 = null!;
    public Color RedTeamKillColor;
    public Color BlueTeamKillColor;
    public Color LocalPlayerKillColor;
    public ClipPlayer notificationAnimation = null!;

    private readonly Queue<KillNotification> notificationQueue = new();
    private bool GoingThroughQueue;

    /// <summary>The killer's name, the victim's name, and the killer's team.</summary>
    public static BrakkaAction<string, string, Team> QueueKillMessage { get; } = new();

    protected override void OnCreated() => Listen(QueueKillMessage, QueueNotification, Until.Destroyed);

    protected override void OnDisabled() => GoingThroughQueue = false;

    private void QueueNotification(string killer, string killed, Team killerTeam)
    {
        if (PlayerAFKUI.IsCatchingUp || !IsActiveAndEnabled)
            return;
        var dead = 0;
        foreach (var view in killerTeam == Team.Red ? ViewHelper.blueHeroViews : ViewHelper.redHeroViews)
        {
            var hero = LockstepGame.Frame!.GetCharacter(view.EntityRef);
            if (hero != null && hero->CharacterStatus.IsDead)
                dead++;
        }
        notificationQueue.Enqueue(new(killer, killed, killerTeam, dead));
        if (!GoingThroughQueue)
            StartRoutine(ShowBanners());
    }

    private IEnumerator ShowBanners()
    {
        GoingThroughQueue = true;
        while (notificationQueue.TryDequeue(out var kill))
        {
            Show(kill);
            yield return Wait.Seconds(messageDuration);
        }
        GoingThroughQueue = false;
    }

    private void Show(KillNotification kill)
    {
        // As everywhere in the arena, the player's side is shown in blue.
        var (killers, victims) = kill.killerTeam == ViewHelper.FriendlyTeam ? (BlueTeamKillColor, RedTeamKillColor) : (RedTeamKillColor, BlueTeamKillColor);
        // Not the view's name, which stays that of the bot that played when the view was set up, as after a rejoin.
        var own = ViewHelper.GetLocalLockstepCharacter();
        if (own != null && PlayerNames.Of(own) == kill.killer && kill.killerTeam == ViewHelper.localTeam)
            killers = LocalPlayerKillColor;
        (killerText.Value, killerText.Color) = (kill.killer, killers);
        (killedText.Value, killedText.Color) = (kill.killed, victims);
        Star1.Color = Star2.Color = Star3.Color = killers;
        Star2.SceneObject.SetActive(kill.killCount >= 2);
        Star3.SceneObject.SetActive(kill.killCount >= 3);
        notificationAnimation.Play(BannerClip);
    }

    /// <param name="killCount">How many heroes of the victim's team were dead at that moment.</param>
    private readonly record struct KillNotification(string killer, string killed, Team killerTeam, int killCount);
}
