using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// A hero's three abilities by their number on the screen: 0 is the basic attack, 1 and 2 are special. Other characters have
/// none.
/// </summary>
internal static unsafe class HeroAbilities
{
    public const int Count = 3;

    public static AbilityData? Of(Character* hero, int index)
    {
        if (hero == null || hero->CharacterData is not HeroData data)
            return null;
        return index == 0 ? data.BasicAbility.Instance
            : index > 0 && index <= data.SpecialAbilities.Length ? data.SpecialAbilities[index - 1].Instance
            : null;
    }

    /// <summary>The ability's stats at the level that the hero has learned, or at the first one before that.</summary>
    public static LevelBasedStatsData StatsOf(Character* hero, int index) =>
        Of(hero, index) is { } ability ? ability.GetStatsForLevel(int.Max(hero->AbilityStatus.AbilityLevels[index], 0)) : LevelBasedStatsData.Empty;

    /// <summary>Seconds until the hero can use the ability again; below 0 it has been ready for that long.</summary>
    public static float Cooldown(Character* hero, int index) => index == 0
        ? hero->AbilityStatus.BasicAbilityCooldownTimer.AsFloat
        : hero->AbilityStatus.SpecialAbilityCooldownTimers[int.Clamp(index - 1, 0, 1)].AsFloat;
}
