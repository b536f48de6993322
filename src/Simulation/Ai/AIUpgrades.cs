namespace Thornmaw.Simulation;

/// <summary>Spends the upgrade points of AI-driven heroes: learns what is missing first, then raises the abilities in turn.</summary>
internal static unsafe class AIUpgrades
{
    private static readonly int[] RaiseOrder = [1, 0, 2];

    /// <summary>Spends one point at most.</summary>
    public static void SpendPoint(Frame f, Character* character)
    {
        if (character->CharacterStatus.Stats.XP < 1)
            return;
        var levels = (ReadOnlySpan<int>)character->AbilityStatus.AbilityLevels;
        for (var i = 0; i < levels.Length; i++)
        {
            if (levels[i] != -1)
                continue;
            if (i > 0)
                character->AbilityStatus.SpecialAbilityLocked[i - 1] = false;
            Raise(f, character, i);
            return;
        }

        foreach (var ability in RaiseOrder)
        {
            if (levels[ability] >= f.Rules.UpgradeStats.MaxAbilityLevel - 1)
                continue;
            Raise(f, character, ability);
            return;
        }
    }

    private static void Raise(Frame f, Character* character, int ability)
    {
        character->AbilityStatus.AbilityLevels[ability]++;
        character->CharacterStatus.Stats.Level++;
        character->CharacterStatus.Stats.XP -= 1;
        f.Events.OnCharacterAppliedUpgrade(character->EntityRef, ability);
    }
}
