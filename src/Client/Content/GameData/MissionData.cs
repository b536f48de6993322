using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>What the mission screens say of a mission.</summary>
[Storable]
public sealed class MissionData
{
    public MapAsset? MapAsset;
    public MapObjectivePointsDataAsset? MapConfigAsset;

    /// <summary>The number of the tier that the mission belongs to. Only missions of tiers have one.</summary>
    public int id;

    public Sprite? MissionIcon;
    public string MissionName = "";
    public string MissionDescription = "";
    public string MissionAvgTime = "";

    /// <summary>The title of the rewards screen.</summary>
    public string RewardAnnotation = "";

    public int ValueNeeded;

    /// <summary>What the mission's chest holds, read from the same file by which the server pays.</summary>
    public IReadOnlyList<ChestReward> Rewards { get; internal set; } = [];

    /// <summary>A copy with what the server has in fact paid, which differs if the player owned an item already.</summary>
    public MissionData WithRewards(IReadOnlyList<ChestReward> paid)
    {
        var copy = (MissionData)MemberwiseClone();
        copy.Rewards = paid;
        return copy;
    }
}

/// <summary>What an achievement measures.</summary>
public enum AchievementValueType
{
    Tier = 0,
}

/// <summary>A mission that is done by reaching something, such as a tier.</summary>
[Storable]
public sealed class AchievementMission
{
    /// <summary>The key of its progress.</summary>
    public string guid = "";

    public AchievementValueType achievementType;
    public MissionData missionData = new();
}
