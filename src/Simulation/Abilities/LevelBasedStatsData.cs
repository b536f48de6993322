using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The numbers of an ability at one level.</summary>
public struct LevelBasedStatsData
{
    /// <summary>An ability without any number: no body, no effects, no follow-ups.</summary>
    public static readonly LevelBasedStatsData Empty = new() { OnHitEffects = [], AdditionalAttacks = [] };

    public ShapeConfig? ShapeConfig;
    public FP Cooldown;
    public FP Damage;

    /// <summary>Knock-back; 0 leaves the struck character where it stands.</summary>
    public FP ImpactForce;

    /// <summary>How far a target may be, how far an aimed area, charge or jump reaches, and how far a straight shot flies.</summary>
    public FP Range;
    public StatusEffect[] OnHitEffects;
    public MultipleAttackData[] AdditionalAttacks;
}
