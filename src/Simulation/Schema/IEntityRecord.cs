namespace Thornmaw.Simulation;

/// <summary>What the frame's store has to know of an entity kind.</summary>
public unsafe interface IEntityRecord<T> where T : unmanaged, IEntityRecord<T>
{
    static abstract EntityTypes Kind { get; }
    static abstract int Slots { get; }
    static abstract void Created(FrameSignals signals, T* record);
    static abstract void Destroyed(FrameSignals signals, T* record);
}
