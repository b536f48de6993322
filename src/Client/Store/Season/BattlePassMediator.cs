using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Shows what each level of the pass gives on both tracks, and how far the player has come. The server grants the rewards by itself.</summary>
public sealed class BattlePassMediator : Mediator, IOnShow, IOnHide
{
    private const int LevelsPerPage = 5;

    public string HeaderText = "battle pass: season {0}";

    private bool _isShown;
    private (int Level, int Stars, bool HasPass) _shownProgress;

    [Inject] public BattlePassView View { get; set; } = null!;
    [Inject] public TitleData TitleData { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public WindowManager WindowManager { get; set; } = null!;
    [Inject] public ShopService ShopService { get; set; } = null!;

    private (int, int, bool) Progress => (PlayerAccountData.PassLevel, PlayerAccountData.StarCount, PlayerAccountData.HasBattlePass);

    public void OnShowWindow()
    {
        _isShown = true;
        View.PagedView.ClearPages();
        RefreshUIWhenReady();
    }

    public void OnHideWindow() => _isShown = false;

    protected override void OnRegister()
    {
        Listen(TitleData.BattleRewardsChanged, RefreshUIWhenReady, Until.Destroyed);
        Listen(PlayerAccountData.OnPlayerBattleRewardsChanged, RefreshUIWhenReady, Until.Destroyed);
        Listen(PlayerAccountData.OnPlayerAccountDataChanged, OnAccountChanged, Until.Destroyed);
        Listen(View.CloseButton.OnClick, OnClickCloseWindow, Until.Destroyed);
    }

    private void OnClickCloseWindow() => WindowManager.WindowHide(Name);

    private void OnAccountChanged()
    {
        if (Progress != _shownProgress)
            RefreshUIWhenReady();
    }

    // A hidden window needs no refresh, because it gets one when it shows.
    private void RefreshUIWhenReady()
    {
        if (_isShown)
            ShopService.ShopIsOpen.CatchAndDone(RefreshUI);
    }

    private void RefreshUI()
    {
        // The window opens on the page with the next reward. Later refreshes stay on the page to which the player has turned.
        var page = View.PagedView.PageCount > 0 ? View.PagedView.CurrentPage : PlayerAccountData.PassLevel / LevelsPerPage;
        View.PagedView.ClearPages();
        _shownProgress = Progress;
        View.Title.Value = string.Format(null, HeaderText, TitleData.SeasonId);
        (View.standardGroup.Interactable, View.battleGroup.Interactable) = (true, PlayerAccountData.HasBattlePass);
        SeasonTracks.ShowProgress(PlayerAccountData, TitleData, View.Tier, View.TierProgressSlider, View.TierProgressAmount);

        var rewards = TitleData.BattlePassRewards.Where(reward => reward.Season == TitleData.SeasonId).ToList();
        if (rewards.Count == 0 && !TitleData.PromiseBattlePassRewards.IsPending)
            Log.Error("currentSeasonRewards is an empty list, unable to execute FindAll() without causing an InvalidOperation exception.");
        AddLevels(rewards);
        View.PagedView.GoTo(page);
    }

    private void AddLevels(List<BattlePassReward> rewards)
    {
        var (lastFree, lastPass) = (LastLevelOf(SeasonTracks.Free), LastLevelOf(SeasonTracks.Pass));
        foreach (var levels in Enumerable.Range(1, Math.Max(lastFree, lastPass)).Chunk(LevelsPerPage))
        {
            var page = View.PageMask.Instantiate(View.PagedView.Transform);
            page.SceneObject.Name = $"Page_{View.PagedView.PageCount + 1}";
            View.PagedView.AddPage(page);
            foreach (var level in levels)
            {
                var column = View.PassLevelRewardView.Instantiate(page);
                column.ShowLevel(level, PlayerAccountData);
                foreach (var reward in rewards.Where(reward => reward.PassLevel == level))
                    column.AddReward(reward, IsGranted(reward));
                if (level > lastFree)
                    column.HideStandardBlock();
                if (level > lastPass)
                    column.HideBattleBlock();
            }
        }

        int LastLevelOf(string track) => rewards.Where(reward => reward.Type == track).Select(static reward => reward.PassLevel).DefaultIfEmpty().Max();
    }

    private bool IsGranted(BattlePassReward reward) =>
        PlayerAccountData.PlayerBattlePassRewards.Any(record => record.Granted && record.Key == reward.Key);
}
