using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Shows its object while a finished challenge of one week waits for its reward.</summary>
public sealed class HasSpecificChallengeRewardCanvasGroupHandler : TwoStateCanvasGroupHandler
{
    public List<ChallengeProgressFilter> progressFilter = [];
    public int week;

    [Inject] public PlayerAccountData? PlayerAccountData { get; set; }
    [Inject] public TitleData titleData { get; set; } = null!;

    public void SetProgressFilters(IEnumerable<ChallengeProgressFilter> filters, int shownWeek)
    {
        (progressFilter, week) = ([.. filters], shownWeek);
        OnChallengesUpdated();
    }

    public void SetActiveState(bool visible) => SetActive(visible);

    protected override void OnInjected()
    {
        Listen(PlayerAccountData!.OnPlayerChallengesChanged, OnChallengesUpdated, Until.Destroyed);
        OnChallengesUpdated();
        OnHandlerStateChanged();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        OnHandlerStateChanged();
    }

    private void OnChallengesUpdated()
    {
        if (PlayerAccountData is { } account)
            SetActive(titleData.Challenges.Any(challenge => WaitsForReward(challenge, account)));
    }

    private bool WaitsForReward(Challenge challenge, PlayerAccountData account) =>
        challenge.Season == titleData.SeasonId
        && challenge.Week == week
        && (account.HasBattlePass || challenge.Type == SeasonTracks.Free)
        && account.ProgressOf(challenge) is { } progress
        && progress.Amount >= challenge.KeyMax
        && !(progress.Success && progress.Granted);
}
