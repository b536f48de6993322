using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Shows how many battle tokens the player has towards a chest, and trades them for it.</summary>
public sealed class RewardChestMediator : Mediator
{
    private bool _isOpening;

    [Inject] public RewardChestMechanic View { get; set; } = null!;
    [Inject] public ChestRequests Chests { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public TitleData TitleData { get; set; } = null!;
    [Inject] public UIAudioManager Audio { get; set; } = null!;

    protected override void OnRegister()
    {
        Listen(View._battleChestButton.OnClick, BattleChestButtonOnClick, Until.Destroyed);
        Listen(PlayerAccountData.OnUserCurrencyChanged, OnUserCurrencyChanged, Until.Destroyed);
        Listen(TitleData.OnTitleDataLoaded, OnUserCurrencyChanged, Until.Destroyed);
        OnUserCurrencyChanged();
    }

    private void OnUserCurrencyChanged()
    {
        var (tokens, cost) = (PlayerAccountData.BalanceOf(CurrencyKeys.BattleToken), TitleData.BattleChestUnlockCount);
        (View._battleTokenSlider.MaxValue, View._battleTokenSlider.Value) = (cost, tokens);
        View.amount.Value = $"{tokens}/{cost}";
        SetRewardChestState(tokens);
    }

    private void SetRewardChestState(int tokens)
    {
        var isAffordable = TitleData.BattleChestUnlockCount > 0 && tokens >= TitleData.BattleChestUnlockCount;
        View._battleChestButton.Interactable = isAffordable;
        View._battleChestHighlight.SetActive(isAffordable);
        View.indicator.SetActive(isAffordable);
    }

    private void BattleChestButtonOnClick()
    {
        if (HeaderView.NetLockActive || _isOpening)
            return;
        _isOpening = true;
        Audio.SendPlayRequest(View.clickSound);
        Chests.Open(View.rarity, "Battle Chest Rewards", static () => PromiseCloudScript.RequestBattleChest(null).Then(static reply => reply?.Reward))
            .Then(_ => ChargeTokens(), Chests.TellFailure)
            // Puts a won item into the loadout. After a refusal, it corrects the number of tokens that is shown.
            .Then(PlayerAccountData.RefreshUserInventoryAndCurrency)
            .Finally(() => _isOpening = false)
            .CatchAndDone();
    }

    private void ChargeTokens()
    {
        var pending = PlayerAccountData.PendingVirtualCurrencyDelta.GetValueOrDefault(CurrencyKeys.BattleToken);
        PlayerAccountData.SetPendingUserCurrency(CurrencyKeys.BattleToken, pending - TitleData.BattleChestUnlockCount);
        Log.Information($"previousTokensDelta + {PlayerAccountData.BalanceOf(CurrencyKeys.BattleToken)}");
    }
}
