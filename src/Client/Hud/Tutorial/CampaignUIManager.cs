using System.Collections;
using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;
using Button = Thornmaw.Engine.Button;

namespace Thornmaw.Client;

/// <summary>Shows what the script of a mission asks for: its texts, markers, animations and rewards, and its end.</summary>
public sealed class CampaignUIManager : View
{
    private const float KillMarkerHeight = 4;
    private const string Arrow = "Arrow";

    /// <summary>Time to see the banner of a match that has ended with the mission.</summary>
    private const float BannerSeconds = 2;

    public CanvasGroup TutorialCanvas = null!;
    public CanvasGroup? ObjectiveMessageCanvas;
    public CanvasGroup MissionCompleteCanvas = null!;
    public DeviceText DescriptionText = null!;
    public TutorialMoveToLocationObj MovementTargetPrefab = null!;
    public SceneObject KillTargetPrefab = null!;
    public Button MissionCompleteContinueButton = null!;

    /// <summary>The script also ends when the hero falls, which completes nothing.</summary>
    public CanvasGroup MissionFailedCanvas = null!;

    public Button MissionFailedContinueButton = null!;
    public SceneObject[] UIObjectsToTurnOff = [];

    /// <summary>Found by their names. Each stays until the next text comes.</summary>
    public List<SceneObject> AnimationTutorial = [];

    public MobaAbilityButtonsManager controls = null!;
    public MiniMapCameraTap? map;

    private CampaignDataAsset campaignData = null!;
    private EntityRef _marked;
    private bool _awaitsRewardScreen;

    [Inject] public ChestRequests Chests { get; set; } = null!;
    [Inject] public ServerConnection ServerConnection { get; set; } = null!;

    public TutorialMoveToLocationObj? MovementTarget { get; private set; }
    public Transform? KillTarget { get; private set; }

    /// <summary>A new text has come.</summary>
    [Stored] public EngineEvent OnNextDescription { get; } = new();

    /// <summary>The marker that the player is to go for, if any.</summary>
    public Transform? Goal => KillTarget is { SceneObject.ActiveSelf: true } ? KillTarget
        : MovementTarget is { SceneObject.ActiveSelf: true } place ? place.Transform : null;

    public static void CanvasSwap(CanvasGroup group, bool on) => WindowManager.ToggleCanvasGroup(group, on);

    public static void MissionCompleteContinue() => BrakkaUIMediator.ForceLeaveGame.Invoke();

    /// <summary>
    /// Called when an animation ends. The script reads this flag although it isn't part of the match's input, which is safe only
    /// because a mission runs on one machine.
    /// </summary>
    public void OnAnimationEnded()
    {
        if (LockstepGame.Frame is { } frame)
            frame.RuntimeConfig.isAnimationComplete = true;
    }

    // If the connection is lost, the lesson goes on without the chest, which comes when the connection is back.
    protected override void OnInjected() => Listen(ServerConnection.OnDisconnected, ContinueAfterReward, Until.Destroyed);

    protected override void OnFirstFrame()
    {
        if (LockstepGame.Frame?.RuntimeConfig is not { isCampaignEnabled: true } config)
        {
            SceneObject.SetActive(false);
            return;
        }

        config.isAnimationComplete = false;
        campaignData = Looks.Of<CampaignDataAsset>(config.CampaignData.Instance)!;
        MovementTarget = MovementTargetPrefab.SceneObject.Instantiate(null).GetComponent<TutorialMoveToLocationObj>()!;
        KillTarget = KillTargetPrefab.Instantiate(null).Transform;
        this.Listen<EventOnNextUIDescription>(ShowDescription);
        this.Listen<EventOnDebugValue>(static debug => Log.Information($"Debug Value - {debug.code}"));
        this.Listen<EventOnSetMovementTarget>(MarkPlace);
        this.Listen<EventOnRemoveMovementTarget>(_ => MovementTarget.SceneObject.SetActive(false));
        this.Listen<EventOnSetCharacterTarget>(MarkCharacter);
        this.Listen<EventOnRemoveCharacterTarget>(UnmarkCharacter);
        this.Listen<EventOnStartAnimation>(StartAnimation);
        this.Listen<EventOnGrantReward>(GrantReward);
        this.Listen<EventCampaignFinished>(_ => StartRoutine(Finish()));
        Listen(MissionCompleteContinueButton.OnClick, MissionCompleteContinue);
        Listen(MissionFailedContinueButton.OnClick, MissionCompleteContinue);
        if (MainRewardsScreenMediator.Instance is { } rewards)
            Listen(rewards.OnCloseRewardScreenEvent, ContinueAfterReward);
        if (ObjectiveMessageCanvas != null)
            CanvasSwap(ObjectiveMessageCanvas, false);
        foreach (var unwanted in UIObjectsToTurnOff)
            unwanted.SetActive(false);
    }

    protected override void OnLateFrame()
    {
        // A character that has only just spawned has no view yet.
        var body = ViewHelper.EntityRefToCharacterView.GetValueOrDefault(_marked).OrNothing();
        KillTarget?.SceneObject.SetActive(body != null);
        if (body == null)
            return;
        KillTarget!.Position = body.Transform.Position + Vector3.UnitY * KillMarkerHeight;
        // Hidden while the map is open, or players would press this arrow instead of the place on the map.
        KillTarget.Find(Arrow)!.SceneObject.SetActive(map is not { IsMapOpen: true });
    }

    private void ShowDescription(EventOnNextUIDescription next)
    {
        var text = campaignData.UIDescriptions[next.index];
        Log.Information($"On Next UI({next.index}):{text} ");
        EndAnimations();
        DescriptionText.Source = text;
        CanvasSwap(TutorialCanvas, true);
        OnNextDescription.Invoke();
    }

    private void MarkPlace(EventOnSetMovementTarget place)
    {
        MovementTarget!.Transform.Position = place.position.ToWorld();
        MovementTarget.SetTarget(ViewHelper.localPlayerView.OrNothing()?.Transform);
        MovementTarget.SceneObject.SetActive(true);
    }

    private void MarkCharacter(EventOnSetCharacterTarget marked) => _marked = marked.target;

    // A tick's events come newest first, so the next target may have been marked already.
    private void UnmarkCharacter(EventOnRemoveCharacterTarget unmarked)
    {
        if (_marked == (EntityRef)unmarked.target)
            _marked = EntityRef.None;
    }

    private void StartAnimation(EventOnStartAnimation start) =>
        AnimationTutorial.Find(animation => animation.Name == campaignData.AnimationNames[start.index])?.SetActive(true);

    private void EndAnimations() => AnimationTutorial.ForEach(static animation => animation.SetActive(false));

    /// <summary>The server grants each reward once. A refusal, like any other failure, only means that no chest comes.</summary>
    private void GrantReward(EventOnGrantReward grant)
    {
        var item = campaignData.RewardItems[grant.index]!;
        var request = new TutorialRewardRequest
        {
            Guid = item.Guid,
            ItemId = item.ItemId,
            Amount = item.Amount,
            ItemType = item.Type.ToString().ToLowerInvariant(),
        };
        _awaitsRewardScreen = true;
        Chests.Open(ChestRarity.Yellow, "Well earned", () => PromiseCloudScript.RunScript<ChestReward>("GrantTutorialReward", request, once: true)
                .Then(static reward => reward is null ? null : new List<ChestReward> { reward }))
            .Done(rewards =>
            {
                if (rewards is null)
                    ContinueAfterReward();
            }, _ => ContinueAfterReward());
    }

    private void ContinueAfterReward()
    {
        if (_awaitsRewardScreen && controls.IsAlive())
            controls.ContinueCampaignPressed();
        _awaitsRewardScreen = false;
    }

    private IEnumerator Finish()
    {
        EndAnimations();
        CanvasSwap(TutorialCanvas, false);
        MovementTarget!.SceneObject.SetActive(false);
        _marked = EntityRef.None;
        yield return null;
        var hasFailed = ViewHelper.localPlayerView.OrNothing() is { IsDead: true };
        if (!hasFailed)
            BrakkaUIMediator.CampaignFinished.Invoke();
        if (CharacterView.GetLockstepGameState() == GameState.Ended)
            yield return Wait.Seconds(LockstepGame.Frame!.Rules.SetupDelays.GameOutroDuration.AsFloat + BannerSeconds);
        BrakkaUIMediator.ShowNotice(hasFailed ? MissionFailedCanvas : MissionCompleteCanvas);
    }
}
