using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Lets the player watch the video when its cooldown has passed, and asks for its chest when it has been seen to the end.</summary>
public sealed class AdMediator : Mediator
{
    private bool _isRegistered;
    private bool _isGranting;

    /// <summary>A watched video's chest has not arrived yet. The next press asks for it without another video.</summary>
    private bool _isChestDue;
    private (int Seconds, bool CanWatch, bool IsGranting)? _shown;

    [Inject] public AdsView View { get; set; } = null!;
    [Inject] public IRewardedVideo Video { get; set; } = null!;
    [Inject] public ChestRequests Chests { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public TitleData TitleData { get; set; } = null!;
    [Inject] public ServerConnection ServerConnection { get; set; } = null!;
    [Inject] public OnRequestChestSuccessSignal OnRequestChestSuccessSignal { get; set; } = null!;

    private int CooldownSecondsLeft
    {
        get
        {
            var (delay, last) = (PlayerAccountData.WatchAdDelay, PlayerAccountData.WatchAdLastTimestamp);
            var left = last / 1000.0 + delay - (ServerConnection.UtcNow - DateTime.UnixEpoch).TotalSeconds;
            return delay < 2 || last <= 1 ? 0 : (int)Math.Ceiling(Math.Max(0, left));
        }
    }

    private bool CanWatch => Video.IsReady && CooldownSecondsLeft == 0 && !_isGranting;

    protected override void OnRegister()
    {
        _isRegistered = true;
        Listen(View.ShowAdButton.OnClick, OnClickInteractableAd, Until.Destroyed);
        UpdateButtonState();
    }

    protected override void OnFrame()
    {
        if (_isRegistered)
            UpdateButtonState();
    }

    private void UpdateButtonState()
    {
        var state = (Seconds: CooldownSecondsLeft, CanWatch, IsGranting: _isGranting);
        if (state == _shown)
            return;
        _shown = state;
        if (state.Seconds == 0)
            View.AdTimer.SetText("Ready");
        else
            View.AdTimer.SetText((double)state.Seconds);
        View.AdTimer.textMesh!.Color = state.Seconds == 0 ? Theme.Current.Color("Leaf") : Color.White;
        View.ShowAdButton.Interactable = state.CanWatch;
        View.AdText.Value = state.CanWatch ? TitleData.AdsObject?.AdsDefaultText ?? View.AdReadyText : _isGranting ? "Updating" : View.AdTimerText;
    }

    private void OnClickInteractableAd()
    {
        if (CanWatch && _isChestDue)
            AskForChest();
        else if (CanWatch)
            Video.Show().CatchAndDone(HandleShowResult);
        else if (!Video.IsReady)
            Log.Warning("Reward Video is not ready!");
    }

    private void HandleShowResult(ShowResult result)
    {
        if (result.Pays())
            AskForChest();
    }

    private void AskForChest()
    {
        _isChestDue = _isGranting = true;
        Chests.Open(View.chestRarity, "Ad Reward",
                static () => PromiseCloudScript.RequestWatchAdReward().Then(RewardsOf),
                "WatchAdsResponse gave no Rewards!")
            .Then(rewards =>
            {
                _isChestDue = false;
                if (rewards is not null)
                    OnRequestChestSuccessSignal.Dispatch(rewards);
            }, Chests.TellFailure)
            .Then(() => PlayerAccountData.RefreshPlayerAccountData(null))
            .Finally(() => _isGranting = false)
            .CatchAndDone();
    }

    private static List<ChestReward>? RewardsOf(WatchAdsResponse? reply) =>
        reply is null ? throw new InvalidDataException("WatchAdsResponse was null!") : reply.WatchAdReward?.Reward;
}
