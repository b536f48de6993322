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
        var ability = ((ReadOnlySpan<int>)character->AbilityStatus.AbilityLevels).IndexOf(-1);
        if (ability >= 0 && TrySpend(f, character, ability))
            return;
        foreach (var next in RaiseOrder)
            if (TrySpend(f, character, next))
                return;
    }

    private static bool TrySpend(Frame f, Character* character, int ability)
    {
        if (!UpgradeSystem.TryUpgrade(f, character, ability))
            return false;
        f.Events.OnCharacterAppliedUpgrade(character->EntityRef, ability);
        return true;
    }
}
