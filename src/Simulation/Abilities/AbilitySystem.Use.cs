using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

public sealed unsafe partial class AbilitySystem
{
    /// <summary>Uses an ability, or queues a targeted one until its user has walked into range.</summary>
    /// <param name="aim">Where an aimed ability goes, as a share of its range; longer than 1 counts as 1.</param>
    public void UseAbility(Frame frame, Character* character, AbilityData ability, int abilityNum, FPVector2 aim)
    {
        if (!CanUseAbility(character, abilityNum))
            return;

        var level = character->AbilityStatus.AbilityLevels[abilityNum];
        var stats = ability.GetStatsForLevel(level);
        Character* target = null;
        if (!ability.Skillshot)
        {
            target = TakeOn(frame, character, ability, abilityNum);
            if (target == null || !TargetingHelper.InAttackRange(frame, character, target, stats.Range))
                return;
        }

        aim = FPVector2.ClampMagnitude(aim, 1);
        if (!CreateAbility(frame, character, ability, level, target, ref aim, 0))
            return;

        LockOut(character, ability.AttackSequenceData);
        QueueNextAttack(character);
        ResetCharacterAbilityCooldown(character, ability, abilityNum);
        Face(character, target == null ? aim : target->Transform2D.Position - character->Transform2D.Position);
        if (character->VisionStatus.InBrush)
            character->VisionStatus.RevealTimer = frame.Rules.BrushAttackRevealTime;

        foreach (var followUp in stats.AdditionalAttacks)
            UseFollowUp(frame, character, followUp, level, target, aim);
    }

    /// <summary>Starts a follow-up at the main attack's target, whatever cooldown or lock-out the main attack has set.</summary>
    private static void UseFollowUp(
        Frame frame, Character* character, MultipleAttackData followUp, int level, Character* target, FPVector2 aim)
    {
        if (followUp.AbilityData.Instance is not { } ability)
            return;
        if (!ability.Skillshot)
        {
            if (target == null)
                target = KeepOrChooseTarget(frame, character);
            if (target == null || !TargetingHelper.InAttackRange(frame, character, target, ability.GetStatsForLevel(level).Range))
                return;
        }
        CreateAbility(frame, character, ability, level, target, ref aim, followUp.ActivationDelay);
    }

    private static bool CanUseAbility(Character* character, int abilityNum) =>
        CheckCharacterAbilityCooldown(character, abilityNum)
        && !character->AbilityStatus.AbilityUseLocked
        && (abilityNum == 0 || !character->AbilityStatus.SpecialAbilityLocked[abilityNum - 1])
        && character->CharacterStatus.Speed != 0;

    public static bool CheckCharacterAbilityCooldown(Character* character, int abilityNum) => abilityNum switch
    {
        < 0 => false,
        0 => character->AbilityStatus.BasicAbilityCooldownTimer <= 0,
        _ => character->AbilityStatus.SpecialAbilityCooldownTimers[abilityNum - 1] <= 0,
    };

    public static void ResetCharacterAbilityCooldown(Character* character, AbilityData ability, int abilityNum)
    {
        if (abilityNum < 0)
            return;
        var cooldown = ability.GetStatsForLevel(character->AbilityStatus.AbilityLevels[abilityNum]).Cooldown;
        if (abilityNum == 0)
            character->AbilityStatus.BasicAbilityCooldownTimer = cooldown;
        else
            character->AbilityStatus.SpecialAbilityCooldownTimers[abilityNum - 1] = cooldown;
    }

    private static void LockOut(Character* character, in AttackSequenceData sequence)
    {
        var status = &character->AbilityStatus;
        if (sequence.StopMovement)
        {
            status->AbilityLockingMovement = true;
            status->MovementLockTimer = sequence.StopDuration;
        }
        var total = sequence.RampUpDuration + sequence.AttackDuration + sequence.RecoveryDuration;
        if (total > 0)
        {
            status->AbilityUseLockedTimer = total;
            status->AbilityUseLocked = true;
        }
    }

    /// <summary>Whoever attacks on their own goes on with the basic attack; a human's single use lets go of the target.</summary>
    private static void QueueNextAttack(Character* character)
    {
        if (character->IsAutoAttacking)
        {
            character->QueuedAbility = new QueuedAbilityData { Ref = character->CharacterData.BasicAbility.Instance };
            return;
        }
        character->QueuedAbility = default;
        if (!character->AICharacterStatus.IsAI)
            character->Target.IsNull = true;
    }

    private static void Face(Character* character, FPVector2 direction)
    {
        if (direction != FPVector2.Zero)
            character->Transform2D.Rotation = MathHelper.RotationFromDirection(direction);
    }
}
