namespace Thornmaw.Lockstep;

/// <summary>Something that a tick tells the client. Classes of events pool their objects.</summary>
public abstract class SimulationEvent
{
    /// <summary>The next older event of the same tick.</summary>
    public SimulationEvent? Next { get; internal set; }

    /// <summary>The number of the event's class.</summary>
    public abstract int Id { get; }

    /// <summary>Delivered from verified ticks only; the others are delivered as soon as they are predicted.</summary>
    public abstract bool Synced { get; }

    /// <summary>Hands the event to whoever listens: to the listeners of the base class first.</summary>
    public virtual void Raise() { }

    /// <summary>Gives the object back to the pool of its class.</summary>
    public abstract void Release();

    /// <summary>Equal for events of one class with equal fields, on every machine.</summary>
    public abstract override int GetHashCode();

    public sealed override bool Equals(object? other) => ReferenceEquals(this, other);
}
