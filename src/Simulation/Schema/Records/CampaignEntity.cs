using System.Runtime.InteropServices;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The running script of the tutorial.</summary>
[EntityRecord(1, Plural = "CampaignEntities", HashSeed = 43)]
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public partial struct CampaignEntity
{
    public Entity _entity;
    public AssetRefCampaignData _CampaignData;
    public EntityRefContainer Owner;

    /// <summary>The step that waits for its conditions.</summary>
    public int curIndex;

    public CampaignStatus CampaignStatus;

    public CampaignData? CampaignData
    {
        readonly get => _CampaignData.Asset;
        set => _CampaignData.Asset = value;
    }
}

/// <summary>Where the script sends the hero, and whom it shall defeat.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct CampaignStatus
{
    public FPVector2 targetLocation;
    public EntityRefContainer targetCharacter;

    /// <summary>The match time from which the player may go on to the next text.</summary>
    public FP continueAgainAt;
}
