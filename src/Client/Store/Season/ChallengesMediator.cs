using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Fills the lists with the challenges of the chosen week and the player's progress in them.</summary>
public sealed class ChallengesMediator : Mediator, IOnShow, IOnHide
{
    private int _selectedWeek = 1;
    private int _knownWeek;
    private bool _isShown;

    /// <summary>The text about stars from the view's file. It is shown until the player has reached every level.</summary>
    private string? _starsLine;

    [Inject] public ChallengesView View { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public TitleData TitleData { get; set; } = null!;
    [Inject] public WindowManager WindowManager { get; set; } = null!;

    public void OnShowWindow()
    {
        (_isShown, _knownWeek) = (true, 0);
        RefreshUI();
        // A new week may have begun since the account was last read.
        PlayerAccountData.RefreshUserData().CatchAndDone();
    }

    public void OnHideWindow() => _isShown = false;

    protected override void OnRegister()
    {
        Listen(View.CloseButton.OnClick, OnClickCloseWindow, Until.Destroyed);
        Listen(TitleData.ChallengesChanged, RefreshUI, Until.Destroyed);
        Listen(PlayerAccountData.OnPlayerChallengesChanged, RefreshUI, Until.Destroyed);
        Listen(PlayerAccountData.OnPlayerAccountDataChanged, RefreshUI, Until.Destroyed);
        foreach (var (index, tab) in View.WeeklyTiers.Index())
            Listen(tab.TierToggle.OnValueChanged, on => OnWeekToggled(index + 1, on), Until.Destroyed);
    }

    private void OnClickCloseWindow() => WindowManager.WindowHide(Name);

    private void OnWeekToggled(int week, bool on)
    {
        if (!on)
            return;
        _selectedWeek = week;
        PopulateChallengeViewData();
    }

    private void RefreshUI()
    {
        if (!_isShown)
            return;
        Promise.All(PlayerAccountData.PromiseLoaded, PlayerAccountData.PromiseChallengeProgress, TitleData.PromiseLoaded, TitleData.PromiseChallenges)
            .CatchAndDone(() =>
            {
                SelectNewWeek();
                SetTierButtonViews();
                PopulateChallengeViewData();
                SeasonTracks.ShowProgress(PlayerAccountData, TitleData, View.Tier, View.TierProgressSlider, View.TierProgressAmount);
            });
    }

    private void SelectNewWeek()
    {
        if (_knownWeek == PlayerAccountData.WeekId)
            return;
        _knownWeek = PlayerAccountData.WeekId;
        var shown = Math.Min(_knownWeek, TitleData.LastWeek());
        if (shown >= 1 && shown <= View.WeeklyTiers.Count)
            _selectedWeek = shown;
    }

    private void SetTierButtonViews()
    {
        foreach (var (index, tab) in View.WeeklyTiers.Index())
        {
            var week = index + 1;
            tab.TierToggle.Interactable = PlayerAccountData.WeekId >= week && ChallengesOf(week).Any();
            tab.Lock.SetActive(!tab.TierToggle.Interactable);
            tab.text.Value = $"{week:D2}";
            tab.TierToggle.SetWithoutNotify(week == _selectedWeek);
        }
    }

    private void PopulateChallengeViewData()
    {
        Fill(View.TopTierChallengeItems, SeasonTracks.Free);
        Fill(View.BottomTierChallengeItems, SeasonTracks.Pass);
        UpdateWarningBoxFilters();
        View.standardGroup.Interactable = PlayerAccountData.WeekId >= _selectedWeek;
        View.battleGroup.Interactable = View.standardGroup.Interactable && PlayerAccountData.HasBattlePass;
        foreach (var invitation in View.PassInvitations)
            invitation.SetActive(!PlayerAccountData.HasBattlePass);
        _starsLine ??= View.StarsLine.Value;
        View.StarsLine.Value = (PlayerAccountData.IsPassComplete(TitleData), PlayerAccountData.HasBattlePass) switch
        {
            (false, _) => _starsLine,
            (true, false) => "Every level is reached. With the pass, each pays a second time.",
            (true, true) => "Every level is reached, and every reward is yours.",
        };
    }

    private void UpdateWarningBoxFilters()
    {
        View.pendingChallengesGroupHandler.SetProgressFilters(
            [new(seasons: [Exactly(TitleData.SeasonId)], successes: [true], granteds: [false], weeks: [Exactly(_selectedWeek)])], _selectedWeek);

        static IntFilter Exactly(int value) => new(IntFilter.Operator.Equals, value);
    }

    private void Fill(List<ChallengeItem> rows, string track)
    {
        var challenges = ChallengesOf(_selectedWeek).Where(challenge => challenge.Type == track).ToList();
        foreach (var (index, row) in rows.Index())
        {
            row.SceneObject.SetActive(index < challenges.Count);
            if (index < challenges.Count)
                row.SetData(challenges[index], PlayerAccountData.ProgressOf(challenges[index]));
        }
    }

    private IEnumerable<Challenge> ChallengesOf(int week) =>
        TitleData.Challenges.Where(challenge => challenge.Season == TitleData.SeasonId && challenge.Week == week);
}
