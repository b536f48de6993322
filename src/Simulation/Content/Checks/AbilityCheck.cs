using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Content;

/// <summary>Abilities can reach and hit what they are made for.</summary>
internal static class AbilityCheck
{
    private const int TicksPerSecond = 60;

    /// <summary>The narrowest body that a shot has to hit.</summary>
    private static readonly FP NarrowestBody = FP.One;

    public static void Run(AbilityData ability, ContentCheck.Report report)
    {
        if (ability is KillstreakAbilityData)
            return;
        var levels = ability.levelBasedStatsData ?? [];
        report.Require(levels.Length > 0, ability, nameof(ability.levelBasedStatsData), "an ability needs at least one level");
        for (var i = 0; i < levels.Length; i++)
            Check(ability, i, levels[i], (field, reason) => report.Add(ability, $"{nameof(ability.levelBasedStatsData)}[{i}].{field}", reason));

        report.Require(ability.AttackSequenceData.StopMovement || ability is not ProjectileAbilityData { Skillshot: true }, ability,
            "AttackSequenceData.StopMovement", "without it the shot leaves from a place that its user has walked away from");
        if (ability is not AOEAbilityData area)
            return;
        // An area that covers all of its range lies around its user, and is a skillshot only because it needs no target.
        var isPlaced = ability.Skillshot && levels.Any(static level => level.ShapeConfig == null || level.Range > level.ShapeConfig.CircleRadius);
        report.Require(ability.AttackSequenceData.StopMovement || !(isPlaced || area.PinnedToCenter), ability, "AttackSequenceData.StopMovement",
            "without it the area jumps back to its user when it takes effect");
    }

    private static void Check(AbilityData ability, int level, in LevelBasedStatsData stats, Action<string, string> fault)
    {
        if (stats.Cooldown <= 0)
            fault(nameof(stats.Cooldown), "it has to be above 0");
        if (stats.Range <= 0 && (ability is MovementAbilityData or ProjectileAbilityData || !ability.Skillshot))
            fault(nameof(stats.Range), "it has to be above 0: the ability would never be used");
        if (!ability.Skillshot && stats.Range > TargetingHelper.SightRange)
            fault(nameof(stats.Range), $"nobody is targeted from more than {TargetingHelper.SightRange} away");
        if (ability is not ProjectileAbilityData projectile)
            return;

        var shot = projectile.GetProjectileStatsForLevel(level);
        var shape = stats.ShapeConfig;
        if (shape is not { Kind: ShapeKind.Circle })
            fault(nameof(stats.ShapeConfig), "a shot needs a circle");
        else if (!shot.Homing && shot.Speed / TicksPerSecond >= shape.CircleRadius * 2 + NarrowestBody)
            fault("Speed", $"at {shot.Speed} the shot leaps over bodies: it flies farther in a tick than both are wide");
        if (shot.Speed <= 0)
            fault("Speed", "a shot has to fly");
    }
}
