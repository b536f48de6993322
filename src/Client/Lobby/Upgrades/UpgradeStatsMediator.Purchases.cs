using System.Collections;
using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

// A press takes the gold and shows the rank at once; the server hears of it when the player pauses or leaves.
public sealed partial class UpgradeStatsMediator
{
    /// <summary>Purchases that have not been sent to the server yet.</summary>
    private readonly List<PurchaseRequestData> _timeoutQueue = [];

    /// <summary>Purchases that the server has not answered yet, including those that have not been sent.</summary>
    private readonly List<PurchaseRequestData> _unconfirmed = [];

    private PlayerStats _confirmedRanks = new();
    private Routine? _batchTimer;

    private int RankOf(UpgradeableStatType stat) =>
        _confirmedRanks.RankOf(stat) + _unconfirmed.Where(purchase => purchase.Stat == stat).Sum(static purchase => purchase.Ranks);

    private void OnRankPressed(UpgradeStatRow row, UpgradeButtonData rank)
    {
        NoteButton("UpgradeStatsButtonPressed");
        if (PendingTotalGold < rank.upgradeCostNumber)
            return;
        View.uniqueUpgradeButton.Play();
        Queue(new(row.StatType, rank.upgradeAmountNumber, rank.upgradeCostNumber));
        if (row.RanksLeft == 0)
            row.CompleteSound.Play();
        View.ContinueButton.Select();
        StopRoutine(_batchTimer);
        _batchTimer = StartRoutine(MakePurchaseAfterTimeout());
    }

    private void OnUpgradeAllPressed()
    {
        if (PendingTotalGold < View.UpgradeAllCost)
            return;
        NoteButton("UpgradeAllStatsButtonPressed");
        foreach (var row in View.Rows)
            Queue(new(row.StatType, row.RanksLeft, row.PurchaseAllCost));
        View.Rows[0].CompleteSound.Play();
        View.ContinueButton.Select();
        SendWaitingPurchases();
    }

    private void Queue(PurchaseRequestData purchase)
    {
        _timeoutQueue.Add(purchase);
        _unconfirmed.Add(purchase);
        if (View.Rows.Sum(static row => row.RanksLeft) == purchase.Ranks)
            View.State = UpgradeStatsState.PendingLevelUp;
        ChangeShownGold(-purchase.Cost);
    }

    private IEnumerator MakePurchaseAfterTimeout()
    {
        yield return Wait.RealSeconds(View.InputTimeoutBeforeCloudscript);
        SendWaitingPurchases();
    }

    private void SendWaitingPurchases()
    {
        if (_timeoutQueue.Count == 0)
            return;
        PurchaseRequestData[] batch = [.. _timeoutQueue];
        _timeoutQueue.Clear();
        var request = new UpgradeModRequest
        {
            Keys = [.. batch.Select(static purchase => purchase.Stat)],
            Values = [.. batch.Select(static purchase => purchase.Ranks)],
            Cost = batch.Sum(static purchase => purchase.Cost),
        };
        ShowActivityDuring(PromiseCloudScript.PurchaseModUpgrade(request)
            .Then(reply => Settle(batch, reply), failure =>
            {
                Log.Warning($"The upgrade was refused: {failure.Message}");
                Settle(batch, null, failure.PlayerMessage());
            })
            .Then(() => PlayerAccountData.RefreshPlayerAccountData())
            .Then(PlayerAccountData.RefreshModsCosts));
    }

    private void Settle(PurchaseRequestData[] batch, UpgradeModResponse? reply, string reason = "Something went wrong with your purchase!")
    {
        _unconfirmed.RemoveAll(batch.Contains);
        View.State = UpgradeStatsState.ReadyForInput;
        if (reply is { Success: true })
        {
            _confirmedRanks = reply.UpdateMod;
            return;
        }
        ChangeShownGold(batch.Sum(static purchase => purchase.Cost));
        MessageManager.ShowError("Upgrade Failed", $"{reason} Your gold has been refunded. Please try again.");
    }

    // Reading the balances drops all pending changes. Answers arrive in order, so the unconfirmed purchases are not in these
    // balances yet, and have to be subtracted again.
    private void OnBalancesRead(Dictionary<string, int>? balances)
    {
        if (balances is not null && _unconfirmed.Count > 0)
            ChangeShownGold(-_unconfirmed.Sum(static purchase => purchase.Cost));
    }

    private void ChangeShownGold(int change) => PlayerAccountData.SetPendingUserCurrency(
        CurrencyKeys.Gold, PlayerAccountData.PendingVirtualCurrencyDelta.GetValueOrDefault(CurrencyKeys.Gold) + change);

    private void NoteButton(string name) => TelemetryService.WritePlayerEvent("ButtonEvent", new Dictionary<string, object?> { ["Button"] = name });

    /// <summary>The purchase of one press. Not a record, because two presses that buy the same must not count as equal.</summary>
    private sealed class PurchaseRequestData(UpgradeableStatType stat, int ranks, int cost)
    {
        public UpgradeableStatType Stat => stat;
        public int Ranks => ranks;
        public int Cost => cost;
    }
}
