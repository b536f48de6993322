namespace Thornmaw.Simulation;

// Marks from which tools/SchemaGenerator writes the code that all kinds have in common.

/// <summary>A record that has slots of its own in the frame: writes its handle, its frame operations and its signals.</summary>
[AttributeUsage(AttributeTargets.Struct)]
internal sealed class EntityRecordAttribute(int capacity) : Attribute
{
    public int Capacity => capacity;
    public string? Plural { get; set; }
    public int HashSeed { get; set; }

    /// <summary>The entities of this kind live as long as the match.</summary>
    public bool Permanent { get; set; }
}

/// <summary>An asset that the frame refers to by number.</summary>
[AttributeUsage(AttributeTargets.Class)]
internal sealed class AssetRefAttribute : Attribute;

/// <summary>An asset that other assets and the start configuration refer to by GUID.</summary>
[AttributeUsage(AttributeTargets.Class)]
internal sealed class AssetLinkAttribute : Attribute;

/// <summary>On an operation of <see cref="FrameEvents"/>: writes the event's class. On an abstract event: writes its callback.</summary>
[AttributeUsage(AttributeTargets.Method | AttributeTargets.Class)]
internal sealed class EventAttribute(int id) : Attribute
{
    public int Id => id;
    public Type? Base { get; set; }

    /// <summary>The client hears of it only when the tick can no longer change.</summary>
    public bool Synced { get; set; }
}

/// <summary>On an operation of <see cref="FrameSignals"/>: writes the interface by which systems hear it.</summary>
[AttributeUsage(AttributeTargets.Method)]
internal sealed class SignalAttribute : Attribute;
