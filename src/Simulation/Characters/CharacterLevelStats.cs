using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A character's numbers at one level.</summary>
public struct CharacterLevelStats
{
    public string? Title;

    /// <summary>The template that shows the character on the screen.</summary>
    public string? PrefabName;

    public FP Speed;
    public FP MaxHealth;
    public FP Armor;
    public FP ViewRange;

    /// <summary>Health per second.</summary>
    public FP HealthRegenRate;

    public FP AccelerationRate;
    public FP DecelerationRate;
    public ShapeConfig? ShapeConfig;
}
