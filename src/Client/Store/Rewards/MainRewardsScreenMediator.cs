using System.Collections;
using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Gathers the ready claims and the granted rewards of the season, and leads the player through them one by one.</summary>
public sealed partial class MainRewardsScreenMediator : WindowMediator
{
    private const string MenuScene = "Menu";

    // Season rewards that have been shown, and must not show again while the account still lists them.
    private readonly HashSet<(int Season, int Level, string Track, string Item)> _takenSeasonRewards = [];

    private RewardContext rewardsContext = null!;
    private bool _isLoading;

    /// <summary>Whether the claim that the screen is waiting for has no answer yet.</summary>
    private Func<bool> _isAwaitingAnswer = static () => false;

    /// <summary>The popup that says that a chest has to wait for the connection; null when none is open.</summary>
    private SceneObject? _cutNotice;

    static MainRewardsScreenMediator() => GameLoop.WasReset += static () => Instance = null;

    /// <summary>For code that can't have the mediator injected.</summary>
    public static MainRewardsScreenMediator? Instance { get; private set; }

    [Inject] public MainRewardsScreenView View { get; set; } = null!;
    [Inject] public RequestClaimsTrackerData ClaimsTrackerData { get; set; } = null!;
    [Inject] public IRealtimeDatabaseService RealtimeDatabaseService { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public ServerConnection ServerConnection { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;
    [Inject] public SetRewardScreenVisibleSignal ShowRewardScreenSignal { get; set; } = null!;
    [Inject] public SetRewardChestVisibleSignal ShowChestRewardScreenSignal { get; set; } = null!;
    [Inject] public IChestAnimator ChestAnimator { get; set; } = null!;
    [Inject(ChestCameraContext.IconMapName)] public RewardIconDictionary ChestIconMap { get; set; } = null!;

    public EngineEvent OnCloseRewardScreenEvent { get; } = new();

    public bool ScreenIsVisible { get; private set; }

    /// <summary>Whether the screen is open, or is going to open when a claim has been answered.</summary>
    public bool IsBusy => ScreenIsVisible || _isLoading;

    private IEnumerable<BattlePassReward> NewSeasonRewards => Scenes.Active.Name == MenuScene
        ? PlayerAccountData.PlayerBattlePassRewards.Where(reward => !_takenSeasonRewards.Contains(reward.Key))
        : [];

    /// <summary>Shows the queued claims. If the screen is open already, they follow what it is showing.</summary>
    public void OpenScreen()
    {
        // A load that is running takes the new claims too.
        if (!_isLoading)
            StartRoutine(Load());
    }

    protected override void OnRegister()
    {
        Instance = this;
        rewardsContext = new RewardContext(View, ChestAnimator);
        Listen(ShowRewardScreenSignal, OnShowRequested, Until.Destroyed);
        Listen(PlayerAccountData.OnPlayerBattleRewardsChanged, OnSeasonRewardsChanged, Until.Destroyed);
        Listen(View.continueButton.OnClick, OnContinue, Until.Destroyed);
        Listen(ServerConnection.OnDisconnected, OnLineCut, Until.Destroyed);
        Scenes.ActiveChanged += OnSceneChanged;
    }

    protected override void OnRemove() => Scenes.ActiveChanged -= OnSceneChanged;

    private void OnShowRequested(bool visible)
    {
        if (visible)
            OpenScreen();
    }

    private void OnSeasonRewardsChanged()
    {
        _takenSeasonRewards.IntersectWith(PlayerAccountData.PlayerBattlePassRewards.Select(static reward => reward.Key));
        if (Scenes.Active.Name == MenuScene && PlayerAccountData.PlayerBattlePassRewards.Any())
            OpenScreen();
    }

    // The connection may be lost for long, so the overlay that covers the wait gives way to a popup that the player can close.
    private void OnLineCut()
    {
        if (!_isAwaitingAnswer())
            return;
        ShowChestRewardScreenSignal.Dispatch(false);
        CloseCutNotice();
        _cutNotice = MessageManager.ShowMessage(MessageType.Error, new ErrorMessageData
        {
            Title = "Connection lost",
            Body = "Your chest is safe. It opens as soon as the connection is back.",
            CloseCallback = () => _cutNotice = null,
        });
    }

    private void CloseCutNotice()
    {
        MessageManager.CloseMessage(_cutNotice);
        _cutNotice = null;
    }

    private void OnSceneChanged(Scene left, Scene entered)
    {
        if (entered.Name == MenuScene)
        {
            OnSeasonRewardsChanged();
        }
        else if (ScreenIsVisible)
        {
            // The screen must not cover a match that begins. The season's rewards come up again after it.
            _takenSeasonRewards.Clear();
            Hide();
        }
    }

    private IEnumerator Load()
    {
        _isLoading = true;
        var loaded = new List<IActionableReward>();
        if (!ClaimsTrackerData.IsEmpty)
        {
            ShowChestRewardScreenSignal.Dispatch(true);
            while (!ClaimsTrackerData.IsEmpty)
            {
                for (var taking = TakeNextClaim(loaded); taking.MoveNext();)
                    yield return null;
            }
            ShowChestRewardScreenSignal.Dispatch(false);
        }

        // Items get their names and pictures from the catalogue, which has always arrived when the account has.
        while (PlayerAccountData.PromiseLoaded.IsPending)
            yield return null;

        // An open popup, such as that of a purchase that brings rewards, would cover the first of them.
        while (MessageManager.IsAnyOpen && !ScreenIsVisible && (loaded.Count > 0 || NewSeasonRewards.Any()))
            yield return null;
        _isLoading = false;
        loaded.ForEach(rewardsContext.AddReward);
        foreach (var reward in NewSeasonRewards)
        {
            _takenSeasonRewards.Add(reward.Key);
            rewardsContext.AddReward(new SeasonReward(reward, ChestIconMap, "SEASON REWARDS"));
        }
        if (!rewardsContext.IsEmpty && !ScreenIsVisible)
            Show();
        if (!ClaimsTrackerData.IsEmpty)
            OpenScreen();
    }

    private IEnumerator TakeNextClaim(List<IActionableReward> loaded)
    {
        if (ClaimsTrackerData.MissionRewardClaims.TryDequeue(out var mission))
            return Take(mission, "Tier", data => loaded.Add(new TierReward(data, ChestIconMap, ChestAnimator, mission.Rarity)));

        Log.Information($"chestRewards{ClaimsTrackerData.RewardChestClaims.Count}");
        var chest = ClaimsTrackerData.RewardChestClaims.Dequeue();
        return Take(chest, "Chest", rewards => loaded.Add(new ChestReward(rewards, ChestAnimator, chest.Rarity, AnnotationOf(chest))));
    }

    private IEnumerator Take<T>(Claim<T> claim, string kind, Action<T> whenReady)
    {
        _isAwaitingAnswer = () => claim.State == ClaimState.Pending;
        while (claim.State == ClaimState.Pending)
            yield return null;
        CloseCutNotice();
        if (claim is { State: ClaimState.Ready, Data: { } data })
            whenReady(data);
        else
            Log.Information($"{kind} Reward Claim has Failed\n{claim.FailMessage}");
    }

    private static string AnnotationOf(RewardChestClaim claim)
    {
        if (!string.IsNullOrEmpty(claim.Annotation))
            return claim.Annotation;
        Log.Warning("No claim annotation specified; using default annotation.");
        return "CHEST REWARDS";
    }

    private void Show()
    {
        ScreenIsVisible = true;
        View.Content!.SetActive(true);
        rewardsContext.NextActionable();
    }

    private void OnContinue()
    {
        View.rewardSound.Play();
        if (!rewardsContext.NextActionable())
            Close();
    }

    private void Close()
    {
        // The server deletes all season rewards at once, which has to wait if some have arrived since and have not been seen.
        if (PlayerAccountData.PlayerBattlePassRewards.All(reward => _takenSeasonRewards.Contains(reward.Key)))
            RealtimeDatabaseService.ClearPlayerBattlePassRewards();
        Hide();
    }

    private void Hide()
    {
        rewardsContext.ClearRewards();
        View.Content!.SetActive(false);
        ScreenIsVisible = false;
        OnCloseRewardScreenEvent.Invoke();
    }
}
