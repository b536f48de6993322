using System.Runtime.InteropServices;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A live use of an ability: a blow, a projectile, an area, a charge or a killstreak's shot.</summary>
[EntityRecord(124, Plural = "Abilities", HashSeed = 37)]
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public partial struct Ability
{
    public Entity _entity;
    public Transform2D Transform2D;
    public Transform3D Transform3D;
    public DynamicBody DynamicBody;
    public AbilityResources AbilityResources;
    public AssetRefEntityPrefab Prefab;
    public EntityRef Sender;
    public AssetRefAbilityData _AbilityData;
    public EntityRefContainer Target;
    public int Level;

    public AbilityData AbilityData
    {
        readonly get => _AbilityData.Asset!;
        set => _AbilityData.Asset = value;
    }
}

/// <summary>How far a live ability has come, and who sees it.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct AbilityResources
{
    public FP Timer;
    public bool HasTriggered;

    /// <summary>Where a charge or jump ends.</summary>
    public FPVector2 EndPosition;

    public bool VisibleToNoneTeam;
    public bool VisibleToBlueTeam;
    public bool VisibleToRedTeam;
}
