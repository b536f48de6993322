using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The home of up to four mobs, which can be captured and comes back.</summary>
[EntityRecord(15, HashSeed = 41)]
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public partial struct Camp
{
    public const int MobsSize = 4;
    public const int PatrolLocationsSize = 4;

    public Entity _entity;
    public Transform2D Transform2D;
    public CampStatus CampStatus;
    public AssetRefEntityPrefab Prefab;
    public LevelData levelData;
    public AssetRefCampData _CampData;
    public InlineArray4<EntityRefContainer> Mobs;
    public EntityRefContainer LastDamaged;
    public InlineArray4<FPVector2> PatrolLocations;

    public CampData CampData
    {
        readonly get => _CampData.Asset!;
        set => _CampData.Asset = value;
    }
}

/// <summary>Whether a camp stands, whose it is and who sees it.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct CampStatus
{
    public bool IsDead;
    public Team Team;
    public int MobsAlive;
    public FP RespawnTimer;
    public VisionFlags visionFlag;
}

/// <summary>A camp's level, from 1, and its progress to the next.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct LevelData
{
    public int Level;
    public FP XP;
}

/// <summary>The teams that see something.</summary>
[Flags]
public enum VisionFlags
{
    None = 0,
    Neutral = 1,
    Blue = 2,
    Red = 4,
}
