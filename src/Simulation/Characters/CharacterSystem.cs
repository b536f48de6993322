using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Brings the heroes into the match, and updates every character's effects, health and respawning.</summary>
public sealed unsafe partial class CharacterSystem : DelayedSystem, ISignalOnCharacterHit, ISignalOnTriggerDynamic
{
    protected override ref bool IsSetup(ref SystemsSetup systems) => ref systems.CharactersSetup;

    protected override FP Delay(in SetupDelays delays) => delays.CharacterSystemDelay;

    protected override void UpdateRunning(Frame frame)
    {
        InputHelper.TimeoutCheck(frame);
        var characters = frame.GetAllCharacters();
        while (characters.Next())
        {
            var character = characters.Current;
            HandleStatusEffects(frame, character);
            HandleRespawns(frame, character);
            HandleMovementTimer(frame, character);
            HandleHealthRegen(frame, character);
            HandleLastDamagedCooldown(frame, character);
        }
    }

    public void OnTriggerDynamic(Frame frame, DynamicCollisionInfo info)
    {
        Tell(info.EntityA, info.EntityB);
        Tell(info.EntityB, info.EntityA);

        void Tell(EntityRef touched, EntityRef other)
        {
            var character = frame.GetCharacter(touched);
            var entity = frame.GetEntity(other);
            if (character != null && entity != null)
                character->CharacterData.OnTriggerDynamic(frame, character, entity, info);
        }
    }

    private static void HandleStatusEffects(Frame frame, Character* character)
    {
        HandleAttackEffect(frame, character);
        HandleHealthEffect(frame, character);
        HandleMovementEffect(frame, character);
    }

    private static void HandleAttackEffect(Frame frame, Character* character)
    {
        var effect = &character->CharacterStatus.AttackStatusEffect;
        if (effect->Duration > 0)
            effect->Duration -= frame.DeltaTime;
        else
            End(effect, 0);
    }

    /// <summary>Takes or gives health evenly over what is left of the effect's time.</summary>
    private static void HandleHealthEffect(Frame frame, Character* character)
    {
        var effect = &character->CharacterStatus.HealthStatusEffect;
        if (effect->Duration <= 0)
        {
            End(effect, 0);
            return;
        }
        var tick = effect->Value / effect->Duration * frame.DeltaTime;
        var source = effect->Sender.IsType(EntityTypes.Character) ? effect->Sender : character->EntityRef;
        character->CharacterData.CharacterDamaged(frame, character, source, tick, effect->Ability, ignoreArmor: true);
        effect->Value -= tick;
        effect->Duration -= frame.DeltaTime;
    }

    private static void HandleMovementEffect(Frame frame, Character* character)
    {
        var effect = &character->CharacterStatus.MovementStatusEffect;
        var speed = character->CharacterData.Speed(frame, character);
        if (effect->Duration > 0)
        {
            speed *= effect->Value;
            effect->Duration -= frame.DeltaTime;
        }
        else
            End(effect, 1);
        character->CharacterStatus.Speed = speed;
    }

    private static void End(CharacterStatusEffect* effect, FP neutral)
    {
        effect->Sender = EntityRef.None;
        effect->Value = neutral;
        effect->Duration = 0;
    }

    private static void HandleRespawns(Frame frame, Character* character)
    {
        if (!character->CharacterStatus.IsDead)
            return;
        var data = character->CharacterData;
        if (!data.CanRespawn() || data.SubType() == CharacterSubType.CampMob)
            return;
        if (character->CharacterStatus.RespawnTimer > 0)
            character->CharacterStatus.RespawnTimer -= frame.DeltaTime;
        else
            data.CharacterRespawned(frame, character);
    }

    private static void HandleMovementTimer(Frame frame, Character* character)
    {
        var status = &character->AbilityStatus;
        if (!status->AbilityLockingMovement)
            return;
        status->MovementLockTimer -= frame.DeltaTime;
        if (status->MovementLockTimer <= 0)
            status->AbilityLockingMovement = false;
    }

    private static void HandleHealthRegen(Frame frame, Character* character)
    {
        var status = &character->CharacterStatus;
        var data = character->CharacterData;
        if (status->IsDead || data.SubType() is CharacterSubType.Protector or CharacterSubType.BossMob or CharacterSubType.Boss)
            return;

        if (status->InHealZone)
        {
            Heal(frame.Rules.HealZoneRegenAmount);
            if (frame.Global->GameController.GameTimer <= frame.Rules.GameDurationBeforeHealZoneSpeedBuff)
                return;
            status->MovementStatusEffect.Duration = frame.Rules.HealZoneSpeedBoostDuration;
            status->MovementStatusEffect.Value = frame.Rules.HealZoneSpeedBoostAmount;
            status->MovementStatusEffect.Sender = character->EntityRef;
        }
        else if (status->HealthRegenTimer <= 0)
            Heal(data.GetStatsForLevel(character).HealthRegenRate);
        else
            status->HealthRegenTimer -= frame.DeltaTime;

        void Heal(FP perSecond) =>
            data.CharacterDamaged(frame, character, character->EntityRef, -perSecond * frame.DeltaTime, null, ignoreArmor: false);
    }

    /// <summary>Structures and the boss forget their last attacker after a while.</summary>
    private static void HandleLastDamagedCooldown(Frame frame, Character* character)
    {
        var memory = &character->AICharacterStatus;
        if (memory->LastDamaged.IsNull || character->CharacterStatus.IsDead)
            return;
        if (character->CharacterData.SubType() is not (CharacterSubType.ShieldGenerator or CharacterSubType.Gate
            or CharacterSubType.Nexus or CharacterSubType.BossMob))
            return;
        if (memory->LastDamagedCooldown > 0)
            memory->LastDamagedCooldown -= frame.DeltaTime;
        else
            memory->LastDamaged.IsNull = true;
    }
}
