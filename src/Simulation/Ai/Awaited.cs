using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

// Stand in until the classes of these names come to their own folders; then this file goes.

/// <summary>A brain.</summary>
[AssetRef, AssetLink]
public abstract class UtilityAIData : AssetObject;

/// <summary>A map's walkable points.</summary>
[AssetRef, AssetLink]
public sealed class PathfindingData : AssetObject;

/// <summary>The tutorial's script.</summary>
[AssetRef, AssetLink]
public sealed class CampaignData : AssetObject;

/// <summary>Brains.</summary>
public sealed class UtilityAISystem : AwaitedSystem;

/// <summary>The tutorial.</summary>
public sealed class CampaignSystem : AwaitedSystem;
