using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Keeps the season's panel at home up to date, and leads from it to the challenges and to the pass in the store.</summary>
public sealed class SeasonPassMenuWidgetMediator : Mediator
{
    private const int MostChallenges = 6;

    private readonly List<ChallengeSlice> _slices = [];

    /// <summary>Whether the server is resetting challenges. Stays true after a failure, so that it isn't asked again.</summary>
    private bool hackOnce;

    [Inject] public SeasonPassMenuWidgetView View { get; set; } = null!;
    [Inject] public TitleData TitleData { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public ShopService ShopService { get; set; } = null!;
    [Inject] public WindowManager WindowManager { get; set; } = null!;
    [Inject] public SetElementVisibleSignal SetElementVisibleSignal { get; set; } = null!;

    /// <summary>No new challenges will come, but all that were missed can still be done.</summary>
    private bool IsAfterLastWeek => TitleData.LastWeek() is > 0 and var last && PlayerAccountData.WeekId > last;

    protected override void OnRegister()
    {
        Listen(TitleData.ChallengesChanged, Refresh, Until.Destroyed);
        Listen(PlayerAccountData.OnPlayerChallengesChanged, Refresh, Until.Destroyed);
        Listen(PlayerAccountData.OnPlayerAccountDataChanged, Refresh, Until.Destroyed);
        Listen(View.OnShowWindowEvent, OnShowWindow, Until.Destroyed);
        Listen(View.SeasonPassButton.OnClick, OnSeasonPassButtonClick, Until.Destroyed);
        Refresh();
        // The view has raised its event before it had this mediator.
        OnShowWindow();
    }

    private void OnShowWindow()
    {
        if (hackOnce)
            return;
        hackOnce = true;
        PlayerAccountData.PromiseLoaded.Then(static () => PromiseCloudScript.RunScript("ResetSingleChallenges")).Done(() =>
        {
            hackOnce = false;
            if (this.IsAlive())
                Refresh();
        }, static failure => Log.Warning(failure.Message));
    }

    private void Refresh()
    {
        UpdateRewardSliceHeader();
        var challenges = TitleData.Challenges.Where(IsOpen).Take(MostChallenges).ToList();
        ProvideSlices(challenges.Count);
        foreach (var (index, slice) in _slices.Index())
        {
            var challenge = challenges.ElementAtOrDefault(index);
            slice.Show(challenge, challenge is null ? 0 : PlayerAccountData.ProgressOf(challenge)?.Amount ?? 0);
        }
        View.EmptyText.Value = $"{(IsAfterLastWeek ? "The season's" : "This week's")} challenges are done.";
        View.ToggleEmptyStateUIElements(challenges.Count == 0 && !TitleData.PromiseChallenges.IsPending, PlayerAccountData.HasBattlePass);
    }

    private void UpdateRewardSliceHeader()
    {
        View.currentSeasonText.Value = $"SEASON {TitleData.SeasonId}";
        View.challengeWeekText.Value = IsAfterLastWeek ? "<size=-15>ALL WEEKS</size>" : $"<size=-15>WEEK</size> {PlayerAccountData.WeekId}";
        var (header, stars, isComplete) = (View.rewardSlice, PlayerAccountData.StarCount, PlayerAccountData.IsPassComplete(TitleData));
        header.rewardLevelText.Value = $"{PlayerAccountData.PassLevel}";
        header.progressText.Value = isComplete ? "Complete" : $"{stars}/{PassReward.StarsPerLevel}";
        (header.slider.MaxValue, header.slider.Value) = (PassReward.StarsPerLevel, isComplete ? PassReward.StarsPerLevel : stars);
        View.AffordableDot?.SetActive(!PlayerAccountData.HasBattlePass
            && ShopService.FindOffer("season", "battle_pass") is { } pass && PlayerAccountData.BalanceOf(pass.Currency) >= pass.Price);
    }

    private bool IsOpen(Challenge challenge) =>
        challenge.Season == TitleData.SeasonId
        && (challenge.Week == PlayerAccountData.WeekId || IsAfterLastWeek)
        && (challenge.Type == SeasonTracks.Free || PlayerAccountData.HasBattlePass)
        && !challenge.IsComplete(PlayerAccountData.ProgressOf(challenge));

    /// <summary>Rebuilds the pages only when their number changes, because every change of the account leads here.</summary>
    private void ProvideSlices(int count)
    {
        var (pages, perPage) = (View.ChallengePagedView, View.ChallengeSlicePrefab.challengeSlices.Length);
        if (pages.PageCount == (count + perPage - 1) / perPage)
            return;
        pages.ClearPages();
        _slices.Clear();
        while (_slices.Count < count)
        {
            var page = View.ChallengeSlicePrefab.Instantiate(pages.Transform);
            pages.AddPage((RectTransform)page.Transform, page.Name);
            _slices.AddRange(page.challengeSlices);
            page.Button.OnClick.AddListener(() => View.MlView.ChallengesPromoButton?.OnClick.Invoke());
        }
        pages.AutomaticPaging = pages.PageCount > 1;
    }

    private void OnSeasonPassButtonClick()
    {
        if (HeaderView.NetLockActive || WindowManager.IsActive(MenuWindows.Matchmaking))
            return;
        WindowManager.HideAll();
        SetElementVisibleSignal.Dispatch(MenuElements.LobbyScreen, false);
        WindowManager.WindowShow(MenuWindows.Store);
        SetElementVisibleSignal.Dispatch(MenuElements.StoreSeasonPass, true);
    }
}
