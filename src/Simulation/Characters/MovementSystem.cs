using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Steers every character, by its player's stick or by its AI. The physics then moves the bodies.</summary>
public sealed unsafe partial class MovementSystem : SystemBase, ISignalOnGameEnded
{
    /// <summary>How much speed a knock-back loses in a second.</summary>
    private const int KnockBackDecay = 40;

    /// <summary>The square of how far a pet may stray before it is put back at its hero's side.</summary>
    private const int PetLeashSquared = 15 * 15;

    public override void Update(Frame frame)
    {
        if (frame.Global->GameController.State != GameState.Running)
            return;
        var characters = frame.GetAllCharacters();
        while (characters.Next())
        {
            var character = characters.Current;
            if (character->CharacterStatus.IsDead || character->AbilityStatus.AbilityLockingMovement)
                HandleCharacterAcceleration(frame, character, FPVector2.Zero);
            else if (!character->CharacterStatus.BeingMovedByAbility)
                HandleMovement(frame, character);
        }
    }

    public void OnGameEnded(Frame frame, Team WinningTeam)
    {
        var characters = frame.GetAllCharacters();
        while (characters.Next())
            characters.Current->DynamicBody.Velocity = FPVector2.Zero;
        frame.DisableSystem<MovementSystem>();
    }

    private static void HandleMovement(Frame frame, Character* character)
    {
        if (character->CharacterStatus.BeingKnockedBack)
        {
            HandleKnockBack(frame, character);
            return;
        }

        var data = character->CharacterData;
        if (character->AICharacterStatus.IsAI)
        {
            if (data.Type() == CharacterType.Hero || data.SubType() is CharacterSubType.PetMob or CharacterSubType.CampMob
                or CharacterSubType.Protector or CharacterSubType.BossMob or CharacterSubType.Boss)
                HandleAIMovement(frame, character);
        }
        else if (data.Type() == CharacterType.Hero)
            HandleHeroMovement(frame, character);

        if (data.SubType() == CharacterSubType.PetMob)
            HandlePetLeash(frame, character);

        ref var velocity = ref character->DynamicBody.Velocity;
        if (velocity.Magnitude > character->CharacterStatus.Speed)
            velocity = velocity.Normalized * character->CharacterStatus.Speed;
    }

    private static void HandleKnockBack(Frame frame, Character* character)
    {
        ref var velocity = ref character->DynamicBody.Velocity;
        var speed = velocity.Magnitude;
        if (speed > 0)
            velocity = velocity.Normalized * FPMath.Max(0, speed - KnockBackDecay * frame.DeltaTime);
        else
            character->CharacterStatus.BeingKnockedBack = false;
    }

    private static void HandlePetLeash(Frame frame, Character* pet)
    {
        var owner = frame.GetCharacter(pet->Owner);
        if (owner == null || FPVector2.DistanceSquared(pet->Transform2D.Position, owner->Transform2D.Position) <= PetLeashSquared)
            return;
        pet->Transform2D.Position = owner->Transform2D.Position;
        pet->DynamicBody.Velocity = FPVector2.Zero;
        pet->Target.Ref = pet->Owner.Ref;
    }

    private static void HandleHeroMovement(Frame frame, Character* hero)
    {
        var stick = frame.GetPlayerInput(hero->CharacterStatus.RuntimeIndex)->Movement;
        var target = frame.GetCharacter(hero->Target);
        if (stick == FPVector2.Zero && target != null && !target->CharacterStatus.IsDead)
        {
            HandlePathfindMovement(frame, hero, target);
            return;
        }

        hero->AICharacterStatus.AIPathfindingPoints.IsNull = true;
        HandleCharacterAcceleration(frame, hero, stick.Normalized);
        HandleCharacterRotation(hero);
        if (stick == FPVector2.Zero)
            return;
        // A hero that its player moves stops fighting.
        hero->IsAutoAttacking = false;
        hero->Target.IsNull = true;
        hero->QueuedAbility = default;
    }

    /// <summary>Speeds the character up along a direction of length 1, or lets it come to rest.</summary>
    private static void HandleCharacterAcceleration(Frame frame, Character* character, FPVector2 direction)
    {
        var status = &character->CharacterStatus;
        status->MoveInputDirection = direction;
        if (status->BeingKnockedBack)
        {
            HandleKnockBack(frame, character);
            return;
        }

        ref var velocity = ref character->DynamicBody.Velocity;
        var factor = status->MovementStatusEffect.Value * frame.DeltaTime;
        if (character->AbilityStatus.AbilityLockingMovement)
            velocity = FPVector2.Zero;
        else if (!status->IsDead && direction != FPVector2.Zero)
            velocity += direction * (character->CharacterData.Acceleration(frame, character) * 10 * factor);
        else if (velocity != FPVector2.Zero)
        {
            var loss = character->CharacterData.Deceleration(frame, character) * factor;
            var speed = FPMath.Max(velocity.Magnitude - loss, 0);
            velocity = speed < loss * 10 ? FPVector2.Zero : velocity.Normalized * speed;
        }
    }

    private static void HandleCharacterRotation(Character* character)
    {
        var velocity = character->DynamicBody.Velocity;
        if (velocity != FPVector2.Zero && !character->CharacterStatus.BeingKnockedBack && character->CharacterStatus.Speed != 0)
            character->Transform2D.Rotation = MathHelper.RotationFromDirection(velocity);
    }
}
