using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Content;

/// <summary>Characters have bodies and health, and those that live can walk and fight.</summary>
internal static class CharacterCheck
{
    /// <summary>Nobody walks half as fast as this, so a higher value most likely lacks its decimal point.</summary>
    private const int MostSpeed = 25;

    /// <summary>Nobody is half as wide as this, and a much wider body would push all others off the map.</summary>
    private const int WidestBody = 5;

    public static void Run(CharacterData character, ContentCheck.Report report)
    {
        if (character.levelStats is { Length: > 0 } levels)
        {
            for (var i = 0; i < levels.Length; i++)
                Check(character, levels[i], $"{nameof(character.levelStats)}[{i}]", report);
            // Higher levels take it over, so only the first one is named.
            var fast = Array.FindIndex(levels, static stats => stats.Speed >= MostSpeed);
            report.Require(fast < 0, character, $"{nameof(character.levelStats)}[{fast}].{nameof(CharacterLevelStats.Speed)}",
                $"it has to stay below {MostSpeed}");
        }
        else
        {
            Check(character, character.defaultStats, nameof(character.defaultStats), report);
        }

        if (IsAlive(character))
            report.Require(character.BasicAbility.Instance != null, character, nameof(character.BasicAbility), "it couldn't fight");
        if (character is HeroData hero)
            report.Require(hero.SpecialAbilities.Length == 2, character, nameof(hero.SpecialAbilities), "a hero has two");
        if (character is BossMobData boss)
            report.Require(boss.SpecialAbilities.Length > 0, character, nameof(boss.SpecialAbilities), "the boss needs one");
    }

    private static bool IsAlive(CharacterData character) => character is not (ObjectiveData or HealthPotData);

    private static void Check(CharacterData character, in CharacterLevelStats stats, string place, ContentCheck.Report report)
    {
        report.Require(stats.MaxHealth > 0, character, $"{place}.{nameof(stats.MaxHealth)}", "it has to be above 0");
        report.Require(!string.IsNullOrEmpty(stats.PrefabName), character, $"{place}.{nameof(stats.PrefabName)}", "nobody would see this character");
        report.Require(stats.ShapeConfig is { Kind: not ShapeKind.None }, character, $"{place}.{nameof(stats.ShapeConfig)}", "a character needs a body");
        if (!IsAlive(character))
            return;
        report.Require(character.Mass > 0, character, "mass", "it has to be above 0");
        report.Require(stats.ShapeConfig is { Kind: ShapeKind.Circle }, character, $"{place}.{nameof(stats.ShapeConfig)}", "whoever walks needs a circle");
        report.Require(stats.ShapeConfig is not { CircleRadius: var radius } || radius < WidestBody, character,
            $"{place}.{nameof(stats.ShapeConfig)}", $"its radius has to stay below {WidestBody}");
        report.Require(stats.Speed > 0 && stats.AccelerationRate > 0 && stats.DecelerationRate > 0, character,
            $"{place}.{nameof(stats.Speed)}", "speed, acceleration and deceleration have to be above 0");
        report.Require(stats.ViewRange > 0, character, $"{place}.{nameof(stats.ViewRange)}", "it has to be above 0");
    }
}
