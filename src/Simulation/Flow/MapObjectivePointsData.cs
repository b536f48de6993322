using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>What stands where on a map, and who lives there.</summary>
[AssetLink]
public sealed class MapObjectivePointsData : AssetObject
{
    public UtilityAIDataLink PlayerAIData;
    public UtilityAIDataLink PetMobAIData;
    public CampDataLink BasicCampData;
    public UtilityAIDataLink CampMobAIData;
    public CampDataLink ProtectorCampData;
    public UtilityAIDataLink ProtectorMobAIData;
    public CampDataLink BossCampData;
    public UtilityAIDataLink BossMobAIData;
    public CharacterDataLink BossData;
    public UtilityAIDataLink BossAIData;
    public CharacterDataLink BlueGateData;
    public CharacterDataLink BlueShieldGeneratorData;
    public CharacterDataLink BlueNexusData;
    public CharacterDataLink RedGateData;
    public CharacterDataLink RedShieldGeneratorData;
    public CharacterDataLink RedNexusData;

    public ObjectivePoint[] BlueSpawnPointLocations = [];
    public ObjectivePoint[] RedSpawnPointLocations = [];
    public ObjectivePoint[] BlueProtectorCampsLocation = [];
    public ObjectivePoint[] BlueShieldGenProtectorPatrolLocations = [];
    public ObjectivePoint[] BlueNexusProtectorPatrolLocations = [];
    public ObjectivePoint[] RedProtectorCampsLocation = [];
    public ObjectivePoint[] RedShieldGenProtectorPatrolLocations = [];
    public ObjectivePoint[] RedNexusProtectorPatrolLocations = [];
    public ObjectivePoint[] BlueGateLocations = [];
    public ObjectivePoint BlueShieldGeneratorLocation;
    public ObjectivePoint BlueNexusLocation;
    public ObjectivePoint[] RedGateLocations = [];
    public ObjectivePoint RedShieldGeneratorLocation;
    public ObjectivePoint RedNexusLocation;
    public ObjectivePoint BossCampLocation;
    public CampPoint[] CampPoints = [];

    public ZoneData[] Brush = [];
    public ZoneData RedHealZone;
    public ZoneData BlueHealZone;

    /// <summary>Without effect: each camp has boosts of its own.</summary>
    public CampBoostData[] Tier1BoostData = [];

    public PathfindingDataLink PathfindingData;
    public TieringDataLink SpawnConfig;

    /// <summary>How much upgrade points are worth to a human's hero.</summary>
    public FP PlayerXPMultiplier;

    /// <summary>How much upgrade points are worth to a bot's hero.</summary>
    public FP BotsXPMultiplier;

    /// <summary>Where a hero of the team spawns and respawns. <see cref="Team.None"/> has no such place.</summary>
    public ObjectivePoint GetTeamSpawnPoint(int num, Team team) => team switch
    {
        Team.Red => RedSpawnPointLocations[num],
        Team.Blue => BlueSpawnPointLocations[num],
        _ => default,
    };
}

/// <summary>A place on the map where something stands.</summary>
public struct ObjectivePoint
{
    public CharacterDataLink ObjectiveData;
    public Team team;
    public FPVector2 Position;

    /// <summary>Where it faces, in radians.</summary>
    public FP Rotation;
}

/// <summary>A place on the map where a camp stands.</summary>
public struct CampPoint
{
    public CampDataLink CampData;
    public UtilityAIDataLink AIData;
    public Team team;
    public FPVector2 Position;
    public FP Rotation;

    /// <summary>Without effect.</summary>
    public FPVector2[]? waypoints;
}

/// <summary>An area of the map that affects the characters inside it.</summary>
public struct ZoneData
{
    public FPVector2 Position;
    public ShapeConfig? Shape;

    /// <summary>Whether a point lies inside the box, its edge excluded.</summary>
    public readonly bool Contains(FPVector2 point) =>
        Shape != null
        && FPMath.Abs(point.X - Position.X) < Shape.BoxExtents.X / 2
        && FPMath.Abs(point.Y - Position.Y) < Shape.BoxExtents.Y / 2;
}

/// <summary>The lists of places that the tutorial's script can name.</summary>
public enum MapObjectivePoints
{
    HealthCampLocations = 0,
    BlueSpawnPointLocations = 1,
    RedSpawnPointLocations = 2,
    BlueMobCampsLocations = 3,
    RedMobCampsLocations = 4,
    BlueShieldGeneratorLocations = 5,
    RedShieldGeneratorLocations = 6,
    BlueProtectorLocations = 7,
    RedProtectorLocations = 8,
    BlueNexusLocations = 9,
    RedNexusLocations = 10,
    BossCampLocations = 11,
}
