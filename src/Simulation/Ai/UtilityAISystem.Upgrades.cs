namespace Thornmaw.Simulation;

// Bots first learn the abilities that they don't have yet, then upgrade them in a fixed order.
public sealed unsafe partial class UtilityAISystem
{
    private static readonly int[] RaiseOrder = [1, 0, 2];

    /// <summary>Spends one point at most.</summary>
    private static void HandleAIPlayerUpgrading(Frame f, Character* character)
    {
        if (character->CharacterStatus.Stats.XP < 1)
            return;
        var ability = ((ReadOnlySpan<int>)character->AbilityStatus.AbilityLevels).IndexOf(-1);
        if (ability >= 0 && TryUpgrade(f, character, ability))
            return;
        foreach (var next in RaiseOrder)
            if (TryUpgrade(f, character, next))
                return;
    }

    private static bool TryUpgrade(Frame f, Character* character, int ability)
    {
        if (!UpgradeSystem.TryUpgrade(f, character, ability))
            return false;
        f.Events.OnCharacterAppliedUpgrade(character->EntityRef, ability);
        return true;
    }
}
