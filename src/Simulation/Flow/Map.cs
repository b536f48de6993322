using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A battlefield: how far it reaches, and what stands in the way.</summary>
[AssetRef, AssetLink]
public sealed class Map : AssetObject
{
    /// <summary>From the centre to each side.</summary>
    public int WorldExtent;

    public FPVector2 WorldOffset;
    public StaticCollider[] StaticColliders = [];

    private StaticGrid? _grid;

    /// <summary>The colliders sorted by place, built once for all matches on the map.</summary>
    internal StaticGrid Grid => _grid ??= new(StaticColliders);
}
