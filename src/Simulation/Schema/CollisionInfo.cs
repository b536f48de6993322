using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Two entities whose bodies began to touch.</summary>
public readonly struct DynamicCollisionInfo(EntityRef entityA, EntityRef entityB)
{
    public readonly EntityRef EntityA = entityA;
    public readonly EntityRef EntityB = entityB;
}

/// <summary>An entity whose body began to touch a part of the map.</summary>
public readonly struct StaticCollisionInfo(EntityRef entity, StaticCollider collider)
{
    public readonly EntityRef Entity = entity;
    public readonly StaticCollider Collider = collider;
}
