using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The name under which the client finds the view of an entity; the match itself draws nothing.</summary>
[AssetRef]
public sealed class EntityPrefab : AssetObject;
