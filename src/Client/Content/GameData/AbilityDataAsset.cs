using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Which number the hero screens show for an ability.</summary>
public enum AbilityFigure
{
    Damage,

    /// <summary>What its first on-hit effect deals over time.</summary>
    EffectDamage,

    /// <summary>What its first on-hit effect heals.</summary>
    EffectHeal,

    /// <summary>Its own damage and that of the attacks that follow it.</summary>
    AllAttacks,
}

/// <summary>How an ability is used and what it looks like to be hit by it.</summary>
public sealed class AbilityDataAsset : CatalogAsset<AbilityData>
{
    public Sprite? UIIcon;

    /// <summary>The shape on the ground that shows what the ability will cover.</summary>
    public ShapeKind PreviewType;

    public AbilityFigure Figure;
    public Sequence? Attack;
    public Sequence? GotHit;

    protected override IJsonSerializer<AbilityData> Serializer => AssetSerializers.Abilities;

    /// <summary>Damage per second at a level from 0, with damage over time. A larger area counts for more.</summary>
    public float CalculateDPS(int level)
    {
        var stats = Settings.GetStatsForLevel(level);
        if (Settings is KillstreakAbilityData || stats.Cooldown <= 0)
            return 0;
        var dps = stats.Damage / stats.Cooldown;
        foreach (var effect in stats.OnHitEffects.Where(effect => effect is { IsFriendly: false, Type: PassiveType.DOT } && effect.Duration > 0))
            dps += effect.Value / effect.Duration;
        return Settings is AOEAbilityData ? (float)(dps.AsDouble * ShapeFactor(stats)) : dps.AsFloat;
    }

    private static double ShapeFactor(LevelBasedStatsData stats)
    {
        return stats.ShapeConfig?.Kind switch
        {
            null or ShapeKind.None => 1,
            ShapeKind.Circle => BySize(stats.ShapeConfig.CircleRadius),
            ShapeKind.Polygon => BySize(stats.Range),
            ShapeKind.Box => BySize(stats.ShapeConfig.BoxExtents.Magnitude),
            _ => 0,
        };

        static double BySize(FP size) => size > 0 ? Math.Max(0, 1 + Math.Log(size.AsDouble) / 2.5) : 0;
    }
}
