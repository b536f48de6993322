using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Lets heroes earn upgrade points and spend them on their abilities.</summary>
public sealed unsafe class UpgradeSystem : SystemBase, ISignalOnGrantUpgradePoints
{
    public override void Update(Frame frame)
    {
        if (frame.Global->GameController.State != GameState.Running)
            return;
        var characters = frame.GetAllCharacters();
        while (characters.Next())
        {
            var character = characters.Current;
            if (!character->CharacterStatus.IsDead
                && !character->AICharacterStatus.IsAI
                && character->CharacterData.Type() == CharacterType.Hero)
                HandleHeroUpgradeInput(frame, character);
        }
    }

    public void OnGrantUpgradePoints(Frame frame, EntityRefCharacter awardee, FP amount)
    {
        var hero = frame.GetCharacter(awardee);
        // Only heroes can be upgraded, but the killer may also be a creature.
        if (hero == null || hero->CharacterData.Type() != CharacterType.Hero)
            return;
        ref var stats = ref hero->CharacterStatus.Stats;
        stats.XP += amount * (hero->AICharacterStatus.IsAI ? frame.Layout.BotsXPMultiplier : frame.Layout.PlayerXPMultiplier);
        if (frame.Global->GameController.SpawnConfig is { SpecialAbilitiesEnabled: true })
        {
            ReportPoints(frame, hero);
            return;
        }

        // When heroes have only their basic attack there is nothing to choose, so it is upgraded at once.
        if (stats.XP < 1 || hero->AbilityStatus.AbilityLevels[0] >= frame.Rules.UpgradeStats.MaxAbilityLevel)
            return;
        ApplyUpgrade(hero, 0);
        frame.Events.OnCharacterAppliedUpgrade(hero->EntityRef, 0);
    }

    public static bool IsMaxLeveled(Frame frame, Character* hero)
    {
        foreach (var level in hero->AbilityStatus.AbilityLevels)
            if (level < frame.Rules.UpgradeStats.MaxAbilityLevel)
                return false;
        return true;
    }

    /// <summary>Spends a point on an ability, if the hero has one and the ability can still grow.</summary>
    public static bool TryUpgrade(Frame frame, Character* hero, int abilityNum)
    {
        if (hero->AbilityStatus.AbilityLevels[abilityNum] >= frame.Rules.UpgradeStats.MaxAbilityLevel - 1 || hero->CharacterStatus.Stats.XP < 1)
            return false;
        ApplyUpgrade(hero, abilityNum);
        return true;
    }

    private static void HandleHeroUpgradeInput(Frame frame, Character* hero)
    {
        var wish = frame.GetPlayerInput(hero->CharacterStatus.RuntimeIndex)->UpgradeInput;
        if (!wish.Upgrade.WasPressed || (uint)wish.AbilityNum >= CharacterAbilityStatus.AbilityLevelsSize)
            return;
        TryUpgrade(frame, hero, wish.AbilityNum);
        ReportPoints(frame, hero);
        // Also raised when the upgrade was refused, because the client's button waits for the answer.
        frame.Events.OnCharacterAppliedUpgrade(hero->EntityRef, wish.AbilityNum);
    }

    private static void ApplyUpgrade(Character* hero, int abilityNum)
    {
        hero->AbilityStatus.AbilityLevels[abilityNum]++;
        hero->CharacterStatus.Stats.Level++;
        hero->CharacterStatus.Stats.XP -= 1;
        if (abilityNum > 0)
            hero->AbilityStatus.SpecialAbilityLocked[abilityNum - 1] = false;
    }

    private static void ReportPoints(Frame frame, Character* hero)
    {
        if (hero->CharacterStatus.Stats.XP >= 1 && !IsMaxLeveled(frame, hero))
            frame.Events.OnCharacterCanUpgrade(hero->EntityRef);
    }
}
