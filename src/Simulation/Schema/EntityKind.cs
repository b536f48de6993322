namespace Thornmaw.Simulation;

/// <summary>Where the slots of one entity kind lie in the frame.</summary>
internal abstract unsafe class EntityKind
{
    public abstract EntityTypes Type { get; }
    public abstract Type Record { get; }
    public abstract int Slots { get; }
    public abstract int RecordSize { get; }
    public int Offset { get; private set; }

    public abstract void Destroyed(FrameSignals signals, Entity* entity);

    public static EntityKind Of<T>() where T : unmanaged, IEntityRecord<T> => new Kind<T>();

    /// <summary>Gives each kind its offset in the frame: one behind the other, in the order of their types.</summary>
    public static EntityKind[] Lay(params EntityKind[] kinds)
    {
        var offset = 0;
        for (var i = 0; i < kinds.Length; i++)
        {
            if ((int)kinds[i].Type != i + 1)
                throw new InvalidOperationException($"{kinds[i].Type} is out of order among the entity kinds.");
            kinds[i].Offset = offset;
            offset += kinds[i].Slots * kinds[i].RecordSize;
        }
        return kinds;
    }

    private sealed class Kind<T> : EntityKind where T : unmanaged, IEntityRecord<T>
    {
        public override EntityTypes Type => T.Kind;
        public override Type Record => typeof(T);
        public override int Slots => T.Slots;
        public override int RecordSize => sizeof(T);

        public override void Destroyed(FrameSignals signals, Entity* entity) => T.Destroyed(signals, (T*)entity);
    }
}
