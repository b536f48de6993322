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
            if (effect.IsFriendly == isFriend && CanTake(character->CharacterData, effect))
                effect.ApplyTo(frame, character, sender->EntityRef, data);
        if (!isFriend && stats.ImpactForce != 0)
            ApplyKnockBack(character, sender, ability, stats);
        frame.Events.OnCharacterHit(characterRef, sender->EntityRef, data);
    }

    /// <summary>Abilities heal nobody but heroes and pets.</summary>
    private static bool CanTake(CharacterData data, in StatusEffect effect) =>
        effect.Type != PassiveType.Heal || data.Type() == CharacterType.Hero || data.SubType() == CharacterSubType.PetMob;

    private static void ApplyKnockBack(Character* character, Character* sender, Ability* ability, in LevelBasedStatsData stats)
    {
        var position = character->Transform2D.Position;
        FPVector2 direction;
        switch (ability->AbilityData)
        {
            case MeleeAbilityData:
                direction = position - sender->Transform2D.Position;
                break;
            case MovementAbilityData movement when movement.MovementAbilityType == MovementAbilityType.Charge
                || stats.ShapeConfig is not { Kind: not ShapeKind.None }:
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
