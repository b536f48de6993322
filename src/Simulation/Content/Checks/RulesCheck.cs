namespace Thornmaw.Simulation.Content;

/// <summary>The match sets itself up in an order that works.</summary>
internal static class RulesCheck
{
    public static void Run(GameControllerData rules, ContentCheck.Report report)
    {
        var delays = rules.SetupDelays;
        report.Require(delays.AISystemDelay < delays.CharacterSystemDelay && delays.AISystemDelay < delays.CampSystemDelay, rules,
            "SetupDelays.AISystemDelay", "brains have to come before the characters that need them");
        report.Require(delays.ObjectiveSystemDelay <= delays.CampSystemDelay, rules, "SetupDelays.ObjectiveSystemDelay",
            "protectors find nothing to guard when structures come after camps");
        report.Require(delays.CharacterSystemDelay <= delays.KillstreakSystemDelay, rules,
            "SetupDelays.KillstreakSystemDelay", "killstreaks belong to heroes and have to come after them");
        report.Require(rules.UpgradeStats.MaxAbilityLevel > 0, rules, "UpgradeStats.MaxAbilityLevel", "it has to be above 0");
        report.Require(rules.VisionUpdateRate > 0, rules, nameof(rules.VisionUpdateRate), "it has to be above 0");
        report.Require(rules.RespawnTimeAddedPerMinute > 0, rules, nameof(rules.RespawnTimeAddedPerMinute), "it has to be above 0");
    }
}
