namespace Thornmaw.Simulation;

/// <summary>Counts what everybody did, and rewards kills.</summary>
public sealed class StatTrackingSystem : AwaitedSystem;
