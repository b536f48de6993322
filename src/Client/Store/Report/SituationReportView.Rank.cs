using System.Collections;
using Corvane.Bloomet;
using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

// The rating: its bar moves from the old value to the new one, through a promotion or a demotion.
public sealed partial class SituationReportView
{
    public float sliderDuration = 0.5f;
    public Curve sliderCurve = Curve.Parse("0 0, 1 1");

    public SceneObject rankPanel = null!;
    public Slider rankXPSlider = null!;
    public TierTableUILoader currentRankLoader = null!;
    public TierTableUILoader nextRankLoader = null!;

    /// <summary>Shows the killstreak that waits in the chest of the player's tier.</summary>
    public CatalogItemUILoader KillstreakUILoader = null!;

    public Text ratingText = null!;
    public Text ratingChangeText = null!;
    public Color gainColor = Color.White;
    public Color lossColor = Color.White;
    public SceneObject promotedSign = null!;
    public SceneObject demotedSign = null!;

    private RankProgressData? _rank;
    private (int Rating, int Tier) _before;
    private bool promote_Ready;

    [Inject] public TitleData TitleData { get; set; } = null!;
    [Inject] public GameDataManager GameDataManager { get; set; } = null!;

    private void ProcessRankXP(MatchStats stats)
    {
        // Noted now, because the account is read again after the answer, and then has the new tier.
        _before = (PlayerAccountData.ELO, PlayerAccountData.Tier);
        var account = PlayerAccountData;
        // Repeated even at home, which then shows the gold of a match that the server could store only later.
        Ask(() => PromiseCloudScript.PostGameUpdatePlayerRank(stats), Bloomet.Instance).Done(progress =>
        {
            (_rank, promote_Ready) = (progress, true);
            if (progress is null)
                Log.Error("no Ranking Data");
            else
                account.RefreshPlayerAccountData();
        }, error =>
        {
            promote_Ready = true;
            Log.Error(error.Message);
        });
    }

    private void ShowRankBefore()
    {
        rankPanel.SetActive(true);
        ShowTier(_before.Tier);
        ShowRating(_before.Rating);
    }

    private IEnumerator AnimatePromotion()
    {
        if (_rank is not { } progress)
            yield break;
        PlayerAccountData.SetElo(progress.NewRank);
        PlayerAccountData.SetMaxTier(progress.MaxTier);
        ratingChangeText.Value = $"{progress.NewRank - progress.OldRank:+0;−0;±0}";
        ratingChangeText.Color = progress.NewRank >= progress.OldRank ? gainColor : lossColor;

        var tier = _before.Tier;
        yield return Over(sliderDuration, part =>
        {
            var rating = float.Lerp(progress.OldRank, progress.NewRank, Math.Clamp(sliderCurve.Evaluate(part), 0, 1));
            var hasLeftRange = rating < rankXPSlider.MinValue || rating >= rankXPSlider.MaxValue;
            if (tier != progress.Tier && (hasLeftRange || part == 1))
            {
                ShowTier(tier = progress.Tier);
                (tier > _before.Tier ? promotedSign : demotedSign).SetActive(true);
            }
            ShowRating(rating);
        });
    }

    private void ShowTier(int tier)
    {
        if (TitleData.TierTable is not { Count: > 0 } rows)
            return;
        var index = Math.Clamp(tier - 1, 0, rows.Count - 1);
        currentRankLoader.LoadToUI(rows[index]);
        nextRankLoader.LoadToUI(rows.ElementAtOrDefault(index + 1));
        (rankXPSlider.MinValue, rankXPSlider.MaxValue) = (rows[index].Demote, rows[index].Promote);
        UpdateKillstreakDisplay(tier);
    }

    private void ShowRating(float rating) => (rankXPSlider.Value, ratingText.Value) = (rating, $"{rating:0}");

    private void UpdateKillstreakDisplay(int tier)
    {
        var mission = GameDataManager.AchievementMissions.ElementAtOrDefault(tier - 1);
        var waits = mission is not null && !PlayerAccountData.GetMissionProgress(mission.guid).CollectedRewards;
        KillstreakUILoader.LoadToUI(waits ? mission!.missionData.Rewards
            .Select(reward => GameDataManager.GetLockstepAssetByCatalogItem(reward.Id)).OfType<KillstreakDataAsset>().FirstOrDefault()?.CatalogItem : null);
    }
}
