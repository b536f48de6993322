using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Forwards the events of one kind of entity, or only of the one that a view shows.</summary>
public abstract class LockstepEntityEventDistributor : LockstepEventDistributor
{
    /// <summary>The view whose entity counts; without one, all do.</summary>
    public EntityPrefabRoot? entityFilter;

    public bool IsForUs(EntityRef entity) => !entityFilter.IsAlive() || entityFilter.EntityRef == entity;
}
