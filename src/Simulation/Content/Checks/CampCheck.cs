namespace Thornmaw.Simulation.Content;

/// <summary>Camps hold mobs, and their boosts can be drawn.</summary>
internal static class CampCheck
{
    public static void Run(CampData camp, ContentCheck.Report report)
    {
        var levels = camp.levelStats is { Length: > 0 } own ? own : [camp.defaultStats];
        for (var i = 0; i < levels.Length; i++)
        {
            var place = $"{nameof(camp.levelStats)}[{i}]";
            var level = levels[i];
            var most = camp.Type() is CharacterSubType.Protector or CharacterSubType.BossMob ? 1 : Camp.MobsSize;
            report.Require(level.mobs.Length > 0 && level.mobs.Length <= most, camp, $"{place}.{nameof(level.mobs)}", $"this camp holds 1 to {most}");
            report.Require(!level.canRespawn || level.timeToRespawn > 0, camp, $"{place}.{nameof(level.timeToRespawn)}", "it has to be above 0");
            report.Require(camp is InanimateCamp || level.enemyAggroRange > 0 && level.mobsMaxDistance >= level.enemyAggroRange, camp,
                $"{place}.{nameof(level.mobsMaxDistance)}", "mobs have to get as far as they look for intruders");
            report.Require(camp is not BossCamp || !level.canRespawn || (level.onCapturedBoosts ?? []).Any(PaysWithoutBoss), camp,
                $"{place}.{nameof(level.onCapturedBoosts)}", "a tamed boss that fell stays dead: a boss that comes back needs a second boost, weight below 0");
            foreach (var boost in level.onCapturedBoosts ?? [])
            {
                report.Require(boost.boostType != CampBoostType.SpawnPetBoost
                    || boost.boostReference.Instance is PetMobData, camp, $"{place}.{nameof(level.onCapturedBoosts)}", "a pet boost has to name a pet");
                report.Require(boost.boostType != CampBoostType.TameCampBoost || boost.randomWeighting < 0, camp,
                    $"{place}.{nameof(level.onCapturedBoosts)}", "whoever beats the boss has to get it: its weight has to be below 0");
            }
        }
    }

    private static bool PaysWithoutBoss(CampBoostData boost) =>
        boost is { boostType: not (CampBoostType.TameCampBoost or CampBoostType.None) } && boost.randomWeighting < 0;
}
