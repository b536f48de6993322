using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

// The stored progress, and the chests that it earns.
public sealed partial class MissionsMediator
{
    /// <summary>The missions whose chest has been requested, without an answer yet.</summary>
    private readonly HashSet<string> _claiming = [];

    private int? _checkedMaxTier;

    // After a match, the menu opens before the new tier has arrived, so the progress is checked again when it does. Only once the whole
    // answer has been taken in: the check saves the progress, and what another machine has finished comes after the tier.
    private void OnAccountChanged()
    {
        if (_checkedMaxTier < PlayerAccountData.MaxTier)
            CheckProgress();
        else
            ShowRows();
    }

    private void CheckProgress()
    {
        if (!this.IsAlive())
            return;
        _checkedMaxTier = PlayerAccountData.MaxTier;
        var progress = ChangeProgress(static _ => { });
        foreach (var mission in GameDataManager.AchievementMissions)
        {
            if (progress[mission.guid] is { Status: MissionStatus.Completed, CollectedRewards: false })
                ClaimChest(mission.guid, mission.missionData);
        }
        // After a lesson the player is on the home screen, which doesn't show that a chest waits. It is claimed here without a
        // press, because the player needs its gold for a first hero.
        foreach (var mission in GameDataManager.Missions)
        {
            if (!_isShown && !mission.IsSlideshowMission && progress[mission.Guid].Status == MissionStatus.GrantRewards)
                ClaimChest(mission.Guid, mission.missionData);
        }
    }

    /// <summary>Applies a change, works out every status anew, and saves if anything differs.</summary>
    private Dictionary<string, MissionProgress> ChangeProgress(Action<Dictionary<string, MissionProgress>> change)
    {
        var (before, progress) = (PlayerAccountData.GetNewestMissionProgress(), PlayerAccountData.GetNewestMissionProgress());
        foreach (var guid in GameDataManager.Missions.Select(static mission => mission.Guid))
            progress.TryAdd(guid, new());
        foreach (var mission in GameDataManager.AchievementMissions)
            progress.TryAdd(mission.guid, new());
        change(progress);

        foreach (var mission in GameDataManager.Missions)
            progress[mission.Guid].Status = StatusOf(mission, progress);
        foreach (var mission in GameDataManager.AchievementMissions)
        {
            progress[mission.guid].EpisodesCompleted = PlayerAccountData.MaxTier;
            progress[mission.guid].Status = MissionAchieved(mission) ? MissionStatus.Completed : MissionStatus.Locked;
        }
        var updating = progress.Any(pair => !AreSame(pair.Value, before.GetValueOrDefault(pair.Key)));
        if (updating)
        {
            PlayerAccountData.UpdateAllMissionProgress(progress)
                .Done(rejected: static failure => Log.Warning($"The missions' progress was not saved; the next check tries again. {failure.Message}"));
        }
        ShowRows();
        return progress;

        static bool AreSame(MissionProgress one, MissionProgress? other) =>
            (one.EpisodesCompleted, one.CollectedRewards, one.Status) == (other?.EpisodesCompleted, other?.CollectedRewards, other?.Status);
    }

    private static MissionStatus StatusOf(CampaignDataAsset mission, Dictionary<string, MissionProgress> progress)
    {
        if (!Array.TrueForAll(mission.PreReqs, IsFinished))
            return MissionStatus.Locked;
        if (!IsFinished(mission))
            return MissionStatus.Unlocked;
        return progress[mission.Guid].CollectedRewards ? MissionStatus.Completed : MissionStatus.GrantRewards;

        bool IsFinished(CampaignDataAsset other) => (progress.GetValueOrDefault(other.Guid)?.EpisodesCompleted ?? 0) >= other.missionData.ValueNeeded;
    }

    private bool MissionAchieved(AchievementMission mission)
    {
        if (mission.achievementType == AchievementValueType.Tier)
            return PlayerAccountData.MaxTier - 1 >= mission.missionData.ValueNeeded;
        Log.Error("MissionAchieved() does not yet support Non-tier related AchievementMissions! AchievementMission.AchievementValueType is not Tier");
        return false;
    }

    // A chest counts as collected only once the server has said so: a refusal or a killed game leaves it for the next check.
    private void ClaimChest(string guid, MissionData data, bool isPressed = false)
    {
        if (!_claiming.Add(guid))
            return;
        var claim = new MissionRewardClaim { Rarity = ChestRarity.Yellow, Data = data, Annotation = data.MissionName };
        ClaimsTrackerData.MissionRewardClaims.Enqueue(claim);
        ShowRows();
        PromiseCloudScript.RequestMissionChest(guid).Done(answer =>
        {
            claim.Fulfil(data.WithRewards(answer?.Reward ?? data.Rewards));
            PlayerAccountData.RefreshUserInventoryAndCurrency().CatchAndDone();
            EndClaim(guid, isCollected: true);
        }, failure =>
        {
            Log.Warning($"The chest of '{guid}' was not granted. {failure.Message}");
            claim.Fail(failure.Message);
            // The player is told only of a chest that they have pressed. Any other is requested again by the next check.
            var isCollected = failure.PlayerMessage() == ServerMission.AlreadyRewarded;
            if (isPressed && !isCollected)
                Chests.TellFailure(failure);
            EndClaim(guid, isCollected);
        });
        ShowRewardScreenSignal.Dispatch(true);
    }

    private void EndClaim(string guid, bool isCollected)
    {
        _claiming.Remove(guid);
        if (isCollected)
            ChangeProgress(progress => (progress[guid] = progress.GetValueOrDefault(guid) ?? new()).CollectedRewards = true);
        ShowRows();
        onCompleteTier.Invoke(guid);
    }
}
