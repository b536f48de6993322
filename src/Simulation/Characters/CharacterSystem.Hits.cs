using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

// What an ability does to the character that it struck.
public sealed unsafe partial class CharacterSystem
{
    public void OnCharacterHit(Frame frame, EntityRefCharacter characterRef, EntityRefAbility abilityRef)
    {
        var character = frame.GetCharacter(characterRef);
        var ability = frame.GetAbility(abilityRef);
        var sender = ability == null ? null : frame.GetCharacter(ability->Sender);
        if (character == null || sender == null || character->CharacterStatus.CannotBeAttacked)
            return;

        var data = ability->AbilityData;
        var stats = data.GetStatsForLevel(ability);
        var isFriend = character->CharacterStatus.Team == sender->CharacterStatus.Team;
        if (!isFriend)
            character->CharacterData.CharacterDamaged(frame, character, sender->EntityRef, stats.Damage, data, ignoreArmor: false);
        if (character->CharacterStatus.IsDead)
            return;
        foreach (var effect in stats.OnHitEffects ?? [])
            if (effect.IsFriendly == isFriend)
                ApplyStatusEffect(frame, character, sender->EntityRef, data, effect);
        if (!isFriend && stats.ImpactForce != 0)
            ApplyKnockBack(character, sender, ability, stats);
        frame.Events.OnCharacterHit(characterRef, sender->EntityRef, data);
    }

    private static void ApplyStatusEffect(Frame frame, Character* character, EntityRef sender, AbilityData ability, in StatusEffect effect)
    {
        var status = &character->CharacterStatus;
        var data = character->CharacterData;
        switch (effect.Type)
        {
            case PassiveType.Heal when data.Type() == CharacterType.Hero || data.SubType() == CharacterSubType.PetMob:
                if (effect.Duration <= 0)
                    data.CharacterDamaged(frame, character, sender, -effect.Value, ability, ignoreArmor: false);
                else
                    status->HealthStatusEffect = Running(-effect.Value, effect.Duration);
                break;
            case PassiveType.DOT when effect.Duration <= 0:
                data.CharacterDamaged(frame, character, sender, effect.Value, ability, ignoreArmor: false);
                break;
            case PassiveType.DOT:
                // Armour counts once against the whole amount; against each small tick it would stop nearly all of it.
                var total = data.Type() == CharacterType.Hero ? data.GetDamageAfterArmor(frame, character, effect.Value) : effect.Value;
                status->HealthStatusEffect = Running(total, effect.Duration);
                break;
            case PassiveType.SpeedMultiplier:
                status->MovementStatusEffect = Running(effect.Value, effect.Duration);
                break;
        }

        CharacterStatusEffect Running(FP value, FP duration) => new() { Value = value, Duration = duration, Sender = sender, Ability = ability };
    }

    private static void ApplyKnockBack(Character* character, Character* sender, Ability* ability, in LevelBasedStatsData stats)
    {
        var position = character->Transform2D.Position;
        FPVector2 direction;
        switch (ability->AbilityData)
        {
            case MeleeAbilityData:
                direction = position - sender->Transform2D.Position;
                break;
            case MovementAbilityData movement when movement.MovementAbilityType == MovementAbilityType.Charge || stats.ShapeConfig is not { Kind: not ShapeKind.None }:
                direction = MathHelper.DirectionFromRotation(sender->Transform2D.Rotation);
                break;
            case AOEAbilityData or MovementAbilityData:
                direction = position - ability->Transform2D.Position;
                break;
            case ProjectileAbilityData:
                direction = ability->DynamicBody.Velocity;
                break;
            default:
                direction = FPVector2.Zero;
                break;
        }

        direction = direction.Normalized;
        if (direction == FPVector2.Zero)
            direction = MathHelper.DirectionFromRotation(ability->Transform2D.Rotation);
        character->CharacterStatus.BeingKnockedBack = true;
        character->DynamicBody.Velocity = direction * stats.ImpactForce;
    }
}
