namespace Thornmaw.Simulation;

/// <summary>Steers every character, by its player's stick or by its mind.</summary>
public sealed class MovementSystem : AwaitedSystem;
