using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Switches the chest overlay between hidden, waiting and showing. It leaves alone a chest that another screen is opening.</summary>
public sealed class ChestRewardMediator : Mediator
{
    /// <summary>Where the chest's clip starts: just before the lid opens, because the rewards fly out at once.</summary>
    private const float BurstPartOfClip = 0.73f;

    private Animator? _ownChest;

    [Inject] public ChestRewardView View { get; set; } = null!;
    [Inject] public IChestAnimator ChestAnimator { get; set; } = null!;
    [Inject] public IChestScreenHoster Hoster { get; set; } = null!;
    [Inject(ChestCameraContext.IconMapName)] public RewardIconDictionary ChestIconMap { get; set; } = null!;
    [Inject] public SetRewardChestVisibleSignal ShowChestRewardScreenSignal { get; set; } = null!;
    [Inject] public OnRequestChestSuccessSignal OnRequestChestSuccessSignal { get; set; } = null!;
    [Inject] public ShowChestRewardItemsSignal OnShowChestRewardItemsSignal { get; set; } = null!;
    [Inject] public OnRequestChestErrorSignal OnRequestChestErrorSignal { get; set; } = null!;

    public void SetRewardScreenVisible(bool visible)
    {
        CloseRewardChestScreen();
        View.ChestRewardVisual.SetActive(visible);
        View.ChestLoadingUI.SetActive(visible);
    }

    public void OnChestRewardRecieved(List<ChestReward>? reward) =>
        OnShowChestRewardItemsSignal.Dispatch([.. reward?.Select(entry => ChestIconMap.Describe(entry.Id, entry.Value)) ?? []]);

    public void OnChestRewardRecieved(IEnumerable<ChestRewardItemData>? rewards)
    {
        // What was claimed is revealed by the rewards screen, and not here as well.
        if (MainRewardsScreenMediator.Instance is { IsBusy: true })
            return;
        View.ChestRewardVisual.SetActive(true);
        View.ChestLoadingUI.SetActive(false);
        View.ChestRewardInfo.SetActive(true);
        View.rewardChestUIAnimator.SetupRewardIcons(rewards ?? []);
        View.rewardChestUIAnimator.AnimateRewards();
        ChestAnimator.ShowChest(ChestRarity.Green);
        _ownChest = ChestAnimator.GetCurrentChestAnimator();
        _ownChest?.Play("OpenChest", 0, BurstPartOfClip);
    }

    protected override void OnRegister()
    {
        Hoster.ChestRewardMediator = this;
        Listen(ShowChestRewardScreenSignal, SetRewardScreenVisible, Until.Destroyed);
        Listen<Action<List<ChestReward>?>>(OnRequestChestSuccessSignal, OnChestRewardRecieved, Until.Destroyed);
        Listen<Action<List<ChestRewardItemData>?>>(OnShowChestRewardItemsSignal, OnChestRewardRecieved, Until.Destroyed);
        Listen(OnRequestChestErrorSignal, CloseRewardChestScreen, Until.Destroyed);
        Listen(View.ConfirmChestRecievedButton.OnClick, CloseRewardChestScreen, Until.Destroyed);
    }

    private void CloseRewardChestScreen()
    {
        if (_ownChest is not null && MainRewardsScreenMediator.Instance?.ScreenIsVisible != true)
            ChestAnimator.HideChest();
        _ownChest = null;
        View.ChestRewardVisual.SetActive(false);
        View.ChestLoadingUI.SetActive(false);
        View.ChestRewardInfo.SetActive(false);
    }
}
