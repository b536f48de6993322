namespace Thornmaw.Simulation;

/// <summary>Brings the heroes into the match and keeps every character's life going.</summary>
public sealed class CharacterSystem : AwaitedSystem;
