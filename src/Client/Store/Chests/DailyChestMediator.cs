using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Counts down to the next free chest, and collects it.</summary>
public sealed class DailyChestMediator : Mediator
{
    private bool _isRegistered;
    private bool _isCollecting;
    private (int Seconds, bool IsReady)? _shown;

    [Inject] public DailyChestMechanic View { get; set; } = null!;
    [Inject] public ChestRequests Chests { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public UIAudioManager Audio { get; set; } = null!;
    [Inject] public ServerConnection ServerConnection { get; set; } = null!;

    protected override void OnRegister()
    {
        _isRegistered = true;
        Listen(View._dailyChestButton.OnClick, DailyChestButtonOnClick, Until.Destroyed);
        OnFrame();
    }

    // Calculated from the account in every frame, so that the countdown is right even after the tile was hidden.
    protected override void OnFrame()
    {
        if (!_isRegistered || PlayerAccountData.PromiseLoaded.IsPending)
            return;
        var elapsed = (ServerConnection.UtcNow - DateTime.UnixEpoch).TotalSeconds - PlayerAccountData.DailyChestTime / 1000;
        var left = PlayerAccountData.DailyChestDelay - Math.Max(elapsed, 0.001);
        var state = (Seconds: left > 0 ? (int)left : -1, IsReady: left <= 0 && !_isCollecting);
        if (state == _shown)
            return;
        _shown = state;
        View._dailyChestButton.Interactable = state.IsReady;
        View._dailyChestHighlight.SetActive(state.IsReady);
        View.indicator.SetActive(state.IsReady);
        if (left > 0)
            View._dailyChestTime.SetText((double)state.Seconds);
        else
            View._dailyChestTime.SetText("Collect");
    }

    private void DailyChestButtonOnClick()
    {
        if (HeaderView.NetLockActive || _isCollecting)
            return;
        _isCollecting = true;
        Audio.SendPlayRequest(View.clickSound);
        Chests.Open(View.chestRarity, "Daily Chest Rewards",
                static () => PromiseCloudScript.RequestDailyChest().Then(static reply => reply?.DailyChestReward?.Reward),
                "rewardResult.DailyChestReward was null")
            .Then(static _ => { }, Chests.TellFailure)
            .Then(() => PlayerAccountData.RefreshPlayerAccountData(null))
            .Finally(() => _isCollecting = false)
            .CatchAndDone();
    }
}
