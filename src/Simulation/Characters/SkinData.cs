namespace Thornmaw.Simulation;

/// <summary>A hero in other clothes: a hero of its own, with its own numbers, looks and abilities.</summary>
public sealed class SkinData : HeroData;
