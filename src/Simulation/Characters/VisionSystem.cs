namespace Thornmaw.Simulation;

/// <summary>Decides which team sees what.</summary>
public sealed class VisionSystem : AwaitedSystem;
