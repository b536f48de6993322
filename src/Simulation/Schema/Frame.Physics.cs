using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

// The bodies of abilities and characters in the physics scene.
public sealed unsafe partial class Frame : IContactListener<EntityRef>
{
    private readonly PhysicsScene<EntityRef> _scene;

    /// <summary>Answers what lies in sight or in reach, also between ticks.</summary>
    public PhysicsScene<EntityRef> Scene => _scene;

    internal void StepPhysics() => _scene.Step(DeltaTime, this);

    void IContactListener<EntityRef>.OnTriggerDynamic(EntityRef entityA, EntityRef entityB) =>
        Signals.OnTriggerDynamic(new(entityA, entityB));

    void IContactListener<EntityRef>.OnTriggerStatic(EntityRef entity, StaticCollider collider) =>
        Signals.OnTriggerStatic(new(entity, collider));

    /// <summary>The scene only points into the frame's memory, so it has to learn which entities live there now.</summary>
    protected override void OnCopied()
    {
        _scene.Clear();
        var abilities = GetAllAbilities();
        while (abilities.Next())
            AddBody((Entity*)abilities.Current);
        var characters = GetAllCharacters();
        while (characters.Next())
            AddBody((Entity*)characters.Current);
    }

    private void AddBody(Entity* entity)
    {
        var slot = BodySlot(entity->_ref);
        if (slot >= 0)
            _scene.Add(slot, entity->_ref, Entity.GetTransform2D(entity), Entity.GetDynamicBody(entity));
    }

    private void RemoveBody(Entity* entity)
    {
        var slot = BodySlot(entity->_ref);
        if (slot >= 0)
            _scene.Remove(slot);
    }

    /// <summary>The place of the entity's body in the scene; -1 for kinds without one.</summary>
    private static int BodySlot(EntityRef reference) => reference._type switch
    {
        EntityTypes.Ability => reference._index,
        EntityTypes.Character => Ability.Capacity + reference._index,
        _ => -1,
    };
}
