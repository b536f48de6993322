namespace Thornmaw.Simulation;

/// <summary>A creature of an ordinary camp.</summary>
public sealed class CampMobData : BaseCampMobData;
