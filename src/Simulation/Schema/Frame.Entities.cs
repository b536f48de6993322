using System.Runtime.CompilerServices;

namespace Thornmaw.Simulation;

// The slots of all entity kinds, one kind behind the other.
public sealed unsafe partial class Frame
{
    private static readonly EntityKind[] Kinds = EntityKind.Lay(
        EntityKind.Of<Ability>(),
        EntityKind.Of<Camp>(),
        EntityKind.Of<CampaignEntity>(),
        EntityKind.Of<Character>(),
        EntityKind.Of<Fatality>(),
        EntityKind.Of<Killstreak>(),
        EntityKind.Of<UtilityAI>());

    private static readonly int EntitiesSize = Kinds[^1].Offset + Kinds[^1].Slots * Kinds[^1].RecordSize;

    private readonly Queue<EntityRef> _destroyed = new(1024);

    /// <summary>The header of an entity of any kind, or null when it is gone.</summary>
    public Entity* GetEntity(EntityRef reference)
    {
        if (reference._type is < EntityTypes.Ability or > EntityTypes.UtilityAI)
            return null;
        var kind = Kinds[(int)reference._type - 1];
        if ((uint)reference._index >= (uint)kind.Slots)
            return null;
        var entity = (Entity*)((byte*)EntitiesBlock + kind.Offset + reference._index * kind.RecordSize);
        return entity->_active && entity->_ref._version == reference._version ? entity : null;
    }

    /// <summary>Walks the headers of all active entities, kind by kind.</summary>
    public EntityHeaderIterator GetAllEntities() => new((byte*)EntitiesBlock, Kinds);

    /// <summary>The entity was destroyed in this tick and is only waiting to be cleared away.</summary>
    public bool IsDestroyed(EntityRef reference)
    {
        foreach (var destroyed in _destroyed)
            if (destroyed == reference)
                return true;
        return false;
    }

    private void InitialiseSlots()
    {
        foreach (var kind in Kinds)
            for (var index = 0; index < kind.Slots; index++)
                ((Entity*)((byte*)EntitiesBlock + kind.Offset + index * kind.RecordSize))->_ref = new() { _index = index, _version = 1, _type = kind.Type };
    }

    private T* Create<T>() where T : unmanaged, IEntityRecord<T>
    {
        var record = Slots<T>();
        for (var index = 0; index < T.Slots; index++, record++)
        {
            var entity = (Entity*)record;
            if (entity->_active)
                continue;
            entity->_active = true;
            entity->_ref._version++;
            AddBody(entity);
            Signals.OnEntityCreated(entity);
            T.Created(Signals, record);
            return record;
        }
        return null;
    }

    private T* Get<T>(int index, int version) where T : unmanaged, IEntityRecord<T>
    {
        if ((uint)index >= (uint)T.Slots)
            return null;
        var record = Slots<T>() + index;
        var entity = (Entity*)record;
        return entity->_active && entity->_ref._version == version ? record : null;
    }

    private EntityIterator<T> GetAll<T>() where T : unmanaged, IEntityRecord<T> => new(Slots<T>());

    private void Destroy(Entity* entity)
    {
        if (entity != null && entity->_active)
            _destroyed.Enqueue(entity->_ref);
    }

    /// <summary>Removes the entities that were destroyed in this tick, including those that handlers destroy meanwhile.</summary>
    public void EndTick()
    {
        while (_destroyed.TryDequeue(out var reference))
        {
            var entity = GetEntity(reference);
            if (entity == null)
                continue;
            var kind = Kinds[(int)reference._type - 1];
            kind.Destroyed(Signals, entity);
            Signals.OnEntityDestroy(entity);
            RemoveBody(entity);
            var header = *entity;
            Unsafe.InitBlockUnaligned(entity, 0, (uint)kind.RecordSize);
            entity->_ref = header._ref;
            entity->_ref._version++;
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private T* Slots<T>() where T : unmanaged, IEntityRecord<T> => (T*)((byte*)EntitiesBlock + Kinds[(int)T.Kind - 1].Offset);
}
