namespace Thornmaw.Simulation;

// Attributes from which tools/SchemaGenerator generates the code that all marked types have in common.

/// <summary>Marks a record with slots of its own in the frame. Generates its handle, frame operations and signals.</summary>
[AttributeUsage(AttributeTargets.Struct)]
internal sealed class EntityRecordAttribute(int capacity) : Attribute
{
    public int Capacity => capacity;
    public string? Plural { get; set; }
    public int HashSeed { get; set; }

    /// <summary>The entities of this kind live as long as the match.</summary>
    public bool Permanent { get; set; }
}

/// <summary>Marks an asset that the frame refers to by number.</summary>
[AttributeUsage(AttributeTargets.Class)]
internal sealed class AssetRefAttribute : Attribute;

/// <summary>Marks an asset that other assets and the start configuration refer to by GUID.</summary>
[AttributeUsage(AttributeTargets.Class)]
internal sealed class AssetLinkAttribute : Attribute;

/// <summary>On a method of <see cref="FrameEvents"/>, generates the event's class; on an abstract event, its callback.</summary>
[AttributeUsage(AttributeTargets.Method | AttributeTargets.Class)]
internal sealed class EventAttribute(int id) : Attribute
{
    public int Id => id;
    public Type? Base { get; set; }

    /// <summary>The client gets the event only when its tick can no longer change.</summary>
    public bool Synced { get; set; }
}

/// <summary>On a method of <see cref="FrameSignals"/>, generates the interface by which systems receive the signal.</summary>
[AttributeUsage(AttributeTargets.Method)]
internal sealed class SignalAttribute : Attribute;
