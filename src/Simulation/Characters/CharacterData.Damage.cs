using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

// Damage, healing, death and respawning.
public abstract unsafe partial class CharacterData
{
    /// <summary>A character with this much health or less is dead.</summary>
    private static readonly FP DeadlyHealth = FP.FromRaw(655);

    /// <summary>The least damage that any armour lets through.</summary>
    private static readonly FP LeastDamage = FP.FromRaw(6553);

    /// <summary>Damages the character, or heals it when the value is negative.</summary>
    public virtual void CharacterDamaged(
        Frame frame, Character* character, EntityRefCharacter sender, FP value, AbilityData? ability, bool ignoreArmor)
    {
        var status = &character->CharacterStatus;
        if (status->IsDead || (value > 0 && status->CannotBeAttacked))
            return;
        if (value > 0)
        {
            value *= GetAttackFactor(frame, frame.GetCharacter(sender), character);
            if (!ignoreArmor)
                value = GetDamageAfterArmor(frame, character, value);
        }
        if (value == 0)
            return;

        var dealt = value > 0
            ? FPMath.Min(status->Health, value)
            : FPMath.Max(status->Health - MaxHealth(frame, character), value);
        status->Health -= dealt;
        if (status->Health <= DeadlyHealth)
            CharacterDeath(frame, character, sender, ability);

        frame.Events.OnCharacterDamaged(character->EntityRef, sender, ability, dealt);
        if (value < 0)
            ClearDebuffs(frame, character);
        else
            status->HealthRegenTimer = frame.Rules.BeginHealthRegenTime;
        frame.Signals.OnCharacterDamaged(character->EntityRef, sender, dealt, ability);
    }

    /// <summary>Armour takes off its own amount, but never the whole hit.</summary>
    public FP GetDamageAfterArmor(Frame frame, Character* character, FP value)
    {
        var armor = GetStatsForLevel(character).Armor;
        if (Type() == CharacterType.Hero)
            armor *= ProfileStatBoosts.Factor(ProfileStatBoosts.Of(frame, character).ArmorMod);
        return FPExtensions.Clamp(value - armor, FPMath.Min(LeastDamage, value), value);
    }

    /// <summary>Ends weakened attacks, damage over time and slows. Every heal does that.</summary>
    public virtual void ClearDebuffs(Frame frame, Character* character)
    {
        var status = &character->CharacterStatus;
        if (status->AttackStatusEffect.Value < 0)
            (status->AttackStatusEffect.Value, status->AttackStatusEffect.Duration) = (0, 0);
        if (status->HealthStatusEffect.Value > 0)
            (status->HealthStatusEffect.Value, status->HealthStatusEffect.Duration) = (0, 0);
        if (status->MovementStatusEffect.Value < 1)
        {
            (status->MovementStatusEffect.Value, status->MovementStatusEffect.Duration) = (1, 0);
            status->Speed = Speed(frame, character);
        }
    }

    public virtual void CharacterDeath(Frame frame, Character* character, EntityRefCharacter killer, AbilityData? ability)
    {
        character->CharacterStatus.IsDead = true;
        character->VisionStatus.VisionAfterDeathTimer = frame.Rules.VisionAfterDeathDuration;
        character->DynamicBody.Velocity = default;
        if (ability?.Fatality.Instance is { } fatality)
        {
            frame.Events.OnFatalityUsed(killer, character->EntityRef, fatality);
            frame.Signals.OnCharacterUseFatality(killer, character->EntityRef, fatality);
        }
        frame.Signals.OnCharacterDeath(character->EntityRef, killer);
        frame.Events.OnCharacterDeath(character->EntityRef, CreditedKiller(frame, killer), ability);
        character->AICharacterStatus.AIPathfindingPoints.IsNull = true;
    }

    public virtual void CharacterRespawned(Frame frame, Character* character)
    {
        character->DynamicBody.Enabled = true;
        character->CharacterStatus.IsDead = false;
        character->DynamicBody.Velocity = default;
        frame.Events.OnCharacterRespawn(character->EntityRef);
    }

    /// <summary>
    /// Structures and tyrants have no ranks of their own. If the attackers' counted against them, matches of old hands would end in a
    /// minute or two. What weakens a newcomer's bots does count.
    /// </summary>
    private static FP GetAttackFactor(Frame frame, Character* attacker, Character* target)
    {
        FP factor = 1;
        if (attacker == null)
            return factor;
        if (attacker->CharacterData.Type() == CharacterType.Hero)
        {
            var percent = ProfileStatBoosts.Of(frame, attacker).AttackMod;
            factor = ProfileStatBoosts.Factor(target->CharacterData.Type() == CharacterType.Objective ? int.Min(percent, 0) : percent);
        }
        if (attacker->CharacterStatus.AttackStatusEffect.Duration > 0)
            factor += attacker->CharacterStatus.AttackStatusEffect.Value;
        // Never negative: however weakened an attacker is, its hits must not heal the enemy.
        return FPMath.Max(factor, 0);
    }

    /// <summary>Names the hero as the killer when its pet was, for the event that players see.</summary>
    private static EntityRefCharacter CreditedKiller(Frame frame, EntityRefCharacter killer)
    {
        var character = frame.GetCharacter(killer);
        return character != null && character->CharacterData.SubType() == CharacterSubType.PetMob && character->Owner.IsType(EntityTypes.Character)
            ? character->Owner.Ref
            : killer;
    }
}
