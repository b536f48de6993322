using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A mission as the menu shows it: where it is played, what it asks for and what its chest holds.</summary>
[Storable]
public struct MissionData
{
    /// <summary>The id of the map in the match's asset database.</summary>
    public string? MapAsset;

    /// <summary>The id of the map's layout of objectives.</summary>
    public string? MapConfigAsset;

    /// <summary>For a tier's mission, the tier.</summary>
    public int id;

    public Sprite? MissionIcon;
    public string? MissionName;
    public string? MissionDescription;
    public string? MissionAvgTime;

    /// <summary>The title of the rewards screen while the mission's chest opens.</summary>
    public string? RewardAnnotation;

    public int ValueNeeded;
    public ChestRewardItemData[]? Rewards;
}
