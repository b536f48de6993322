namespace Thornmaw.Simulation;

/// <summary>Plays finishing moves.</summary>
public sealed class FatalitySystem : AwaitedSystem;
