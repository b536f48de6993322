using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Content;

/// <summary>Killstreaks can be charged and do something.</summary>
internal static class KillstreakCheck
{
    public static void Run(KillstreakData killstreak, FP farthestView, ContentCheck.Report report)
    {
        report.Require(killstreak.requirement > 0, killstreak, nameof(killstreak.requirement), "it has to be above 0");
        report.Require(killstreak.duration > 0 || killstreak is BombRunKillStreak, killstreak, nameof(killstreak.duration), "it has to be above 0");
        report.Require(killstreak.killstreakPrefab != "", killstreak, nameof(killstreak.killstreakPrefab), "nobody would see this killstreak");
        report.Require(killstreak is SpyDroneKillStreak || !string.IsNullOrEmpty(killstreak.m_projectileLink.Guid),
            killstreak, nameof(killstreak.m_projectileLink), "this killstreak needs a projectile");
        // Drones begin three view ranges away.
        var flight = killstreak switch
        {
            HunterKillStreak hunter => hunter.droneSpeed,
            CarePackageKillStreak package => package.droneSpeed,
            _ => FP.MaxValue,
        };
        report.Require(flight > 0 && killstreak.duration >= farthestView * 3 / flight, killstreak, nameof(killstreak.duration),
            $"its drone comes from {farthestView * 3} away and would never arrive");
        if (killstreak is BombRunKillStreak run)
            report.Require(run.tickDuration * 2 < run.GetBombRunDuration(), killstreak,
                nameof(killstreak.tickDuration), "the last bomb would fall beyond the target");
        if (killstreak is MortarKillStreak mortar)
            report.Require(mortar.mortarAmmo is > 0 and <= KillstreakLocations.locationsSize, killstreak,
                nameof(mortar.mortarAmmo), $"it fires 1 to {KillstreakLocations.locationsSize} shells");
        if (killstreak is GlobalHealDamageKillStreak global)
            report.Require(global.targetMask != AllegencesMaskEnum.None, killstreak, nameof(global.targetMask), "it has to name somebody");
    }
}
