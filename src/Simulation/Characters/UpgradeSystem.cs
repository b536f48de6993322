namespace Thornmaw.Simulation;

/// <summary>Lets heroes earn and spend upgrade points.</summary>
public sealed class UpgradeSystem : AwaitedSystem;
