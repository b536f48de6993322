using Thornmaw.Lockstep;
using Thornmaw.Simulation.Campaign;
using static Thornmaw.Simulation.Campaign.CampaignDirectories;

namespace Thornmaw.Simulation;

/// <summary>A tutorial mission: its script, and what the interface shows at which step.</summary>
[AssetRef, AssetLink]
public sealed class CampaignData : AssetObject
{
    public MapLink Map;
    public MapObjectivePointsDataLink Layout;

    /// <summary>Who takes part: the player first.</summary>
    public RuntimePlayer[] Players = [];

    /// <summary>The steps in their order.</summary>
    public List<BaseQualifier> allQualifiers = [];

    // What the client shows while the script runs, each list by step.
    public List<string> UIDescriptions = [];
    public List<string> AnimationNames = [];
    public List<RewardItem?> RewardItems = [];

    /// <summary>The compiled script; empty until a match has compiled it.</summary>
    public IQualifier[] campaignArray { get; private set; } = [];

    /// <summary>The script decides when each structure may be attacked.</summary>
    public bool ShieldsStructures =>
        allQualifiers.Exists(static step => step.actions.Exists(static action => action.killTargetType == KillTargetType.NextStructure));

    public void CompileCampaign() => campaignArray = CampaignDirectories.CompileCampaign(allQualifiers);
}

/// <summary>What a step of a tutorial gives to the player's account.</summary>
public sealed class RewardItem
{
    public string Guid = "";
    public string ItemId = "";
    public int Amount;
    public RewardItemType Type;
}

/// <summary>Whether a reward is money or a thing.</summary>
public enum RewardItemType
{
    Currency = 0,
    Item = 1,
}
