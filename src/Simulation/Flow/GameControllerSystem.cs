namespace Thornmaw.Simulation;

/// <summary>Leads the match from set-up through its introduction and play to its end.</summary>
public sealed class GameControllerSystem : AwaitedSystem;
