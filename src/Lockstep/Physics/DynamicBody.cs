namespace Thornmaw.Lockstep;

/// <summary>The physical side of an entity, inside a frame. All zero means no body.</summary>
public struct DynamicBody
{
    /// <summary>Index of the layer, which decides what the body meets and who finds it.</summary>
    public int Layer;

    private BodyStatus _status;

    /// <summary>Units a second. Only dynamic bodies are moved by it.</summary>
    public FPVector2 Velocity;

    public Shape Shape;

    /// <summary>0 for a body that nothing can push.</summary>
    public FP InverseMass;

    /// <summary>A disabled body meets nothing and no query finds it.</summary>
    public bool Enabled
    {
        readonly get => Has(BodyStatus.Enabled);
        set
        {
            // Whatever the body touches after it is enabled again counts as a new contact, even if it touched it before.
            if (value && !Enabled)
                _status |= BodyStatus.Fresh;
            Put(BodyStatus.Enabled, value);
        }
    }

    /// <summary>A trigger passes through everything and reports what it begins to touch.</summary>
    public bool IsTrigger
    {
        readonly get => Has(BodyStatus.Trigger);
        set => Put(BodyStatus.Trigger, value);
    }

    public readonly bool IsDynamic => Has(BodyStatus.Dynamic);

    internal readonly bool IsFresh => Has(BodyStatus.Fresh);

    /// <summary>Makes it an enabled body that its velocity moves and that others push by their mass. The layer stays.</summary>
    public void InitDynamic(Shape shape, FP mass)
    {
        Init(shape, BodyStatus.Dynamic);
        // Never 0: rounding would give that to a very heavy body, and make it immovable.
        InverseMass = mass > 0 ? FPMath.Max(1 / mass, FP.FromRaw(1)) : 1;
    }

    /// <summary>Makes it an enabled body that stays where it is put and yields to nothing. The layer stays.</summary>
    public void InitKinematic(Shape shape) => Init(shape, BodyStatus.None);

    internal void ClearFresh() => _status &= ~BodyStatus.Fresh;

    private void Init(Shape shape, BodyStatus kind)
    {
        _status = BodyStatus.Enabled | BodyStatus.Fresh | kind;
        Velocity = default;
        InverseMass = default;
        Shape = shape;
    }

    private readonly bool Has(BodyStatus flag) => (_status & flag) != 0;
    private void Put(BodyStatus flag, bool value) => _status = value ? _status | flag : _status & ~flag;

    [Flags]
    private enum BodyStatus
    {
        None = 0,
        Enabled = 1,
        Dynamic = 2,
        Trigger = 4,
        Fresh = 8,
    }
}
