using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Tells a rig's animator how its character moves, and whether it is knocked down or dead.</summary>
public unsafe class CharacterViewAnimatorController : Behaviour
{
    private static readonly int MoveSpeed = Animator.Hash("MoveSpeed");
    private static readonly int OnGround = Animator.Hash("OnGround");
    private static readonly int IsDead = Animator.Hash("IsDead");
    private static readonly int WalkType = Animator.Hash("WalkType");
    private static readonly int MovedByAbility = Animator.Hash("MovedByAbility");
    private static readonly int RandomInt = Animator.Hash("RandomInt");

    private static readonly int MoveState = Animator.Hash("Move");

    // The speed, as a raw fixed-point value, below which a character can't walk at all.
    private const long Rooted = 1024;

    private readonly Dictionary<int, bool> parameterCache = [];
    private float stunRecoveryDuration;
    private float currentSpeedModifier;
    private EntityPrefabRoot? entityPrefabRoot;
    private Animator? characterAnimator;
    private HeadTurnToMovement? headTurn;
    private bool inKnockBack;

    public void Setup(Animator? animator, EntityPrefabRoot root)
    {
        (characterAnimator, entityPrefabRoot) = (animator, root);
        (currentSpeedModifier, inKnockBack) = (0, false);
        parameterCache.Clear();
        if (animator?.GetComponent<SequenceController>() is { } sequences)
            stunRecoveryDuration = sequences.stunAnimationRecoveryDuration;
        headTurn = animator?.GetComponent<HeadTurnToMovement>();
        headTurn?.Setup(animator);
        TrySetInt(RandomInt, Random.Shared.Next(100));
        // Starts at a random moment, because a herd that breathes in step looks mechanical.
        if (animator is { IsActiveAndEnabled: true } && animator.HasState(MoveState))
            animator.Play(MoveState, normalizedTime: Random.Shared.NextSingle());
    }

    public float GetStunRecoveryDuration() => stunRecoveryDuration;

    public void SetWalkType(CharacterWalkType type) => TrySetFloat(WalkType, (int)type);

    public bool TrySetInt(int parameter, int value)
    {
        if (!CanSet(parameter))
            return false;
        characterAnimator!.SetInt(parameter, value);
        return true;
    }

    public bool TrySetFloat(int parameter, float value)
    {
        if (!CanSet(parameter))
            return false;
        characterAnimator!.SetFloat(parameter, value);
        return true;
    }

    public bool TrySetBool(int parameter, bool value)
    {
        if (!CanSet(parameter))
            return false;
        characterAnimator!.SetBool(parameter, value);
        return true;
    }

    public bool TrySetTrigger(int parameter)
    {
        if (!CanSet(parameter))
            return false;
        characterAnimator!.SetTrigger(parameter);
        return true;
    }

    public bool TryResetTrigger(int parameter)
    {
        if (!CanSet(parameter))
            return false;
        characterAnimator!.ResetTrigger(parameter);
        return true;
    }

    public bool TrySetInt(string parameter, int value) => TrySetInt(Animator.Hash(parameter), value);
    public bool TrySetFloat(string parameter, float value) => TrySetFloat(Animator.Hash(parameter), value);
    public bool TrySetBool(string parameter, bool value) => TrySetBool(Animator.Hash(parameter), value);
    public bool TrySetTrigger(string parameter) => TrySetTrigger(Animator.Hash(parameter));
    public bool TryResetTrigger(string parameter) => TryResetTrigger(Animator.Hash(parameter));

    public bool HasParameter(int parameter) => characterAnimator.IsAlive() && characterAnimator.HasParameter(parameter);

    public bool HasParameter(string parameter) => HasParameter(Animator.Hash(parameter));

    /// <summary>Whether the character lies on the ground, knocked down. It gets up a moment before it can act again.</summary>
    public bool IsOnGround(Character* character)
    {
        ref readonly var status = ref character->CharacterStatus;
        if (status.BeingKnockedBack && character->DynamicBody.Velocity.Magnitude.AsFloat / 40 > stunRecoveryDuration)
            return inKnockBack = true;
        if (status.Speed.RawValue >= Rooted)
        {
            inKnockBack = status.BeingKnockedBack;
            return false;
        }
        if (inKnockBack && status.MovementStatusEffect.Duration.AsFloat <= stunRecoveryDuration)
            return false;
        return inKnockBack = true;
    }

    protected virtual void UpdateWalkAnimation(Character* character)
    {
        if (character->CharacterStatus.IsDead)
            return;
        var frame = LockstepGame.Frame!;
        var speed = character->CharacterData.Speed(frame, character).AsFloat;
        // At the end of the match characters stop but keep their velocity, which must not look like running on the spot.
        var target = speed == 0 || frame.Global->GameController.State == GameState.Ended ? 0 : character->DynamicBody.Velocity.Magnitude.AsFloat / speed;
        var step = 4 * Clock.SmoothFrameTime;
        currentSpeedModifier = Math.Clamp(target, currentSpeedModifier - step, currentSpeedModifier + step);
        TrySetFloat(MoveSpeed, currentSpeedModifier);
    }

    protected override void OnEnabled() => this.Listen<EventOnAbilityTriggered>(OnAbilityTriggered);

    protected override void OnFrame()
    {
        if (LockstepGame.Frame is not { } frame || frame.Global->GameController.State < GameState.Running
            || !entityPrefabRoot.IsAlive() || !characterAnimator.IsAlive() || !characterAnimator.IsActiveAndEnabled)
            return;
        var character = frame.GetCharacter(entityPrefabRoot.EntityRef);
        if (character == null)
            return;
        headTurn?.UpdateState(character->CharacterStatus.MoveInputDirection);
        var knocked = IsOnGround(character);
        TrySetBool(OnGround, knocked);
        TrySetBool(MovedByAbility, character->CharacterStatus.BeingMovedByAbility);
        TrySetBool(IsDead, character->CharacterStatus.IsDead);
        if (knocked)
        {
            currentSpeedModifier = 0;
            TrySetFloat(MoveSpeed, 0);
        }
        else
            UpdateWalkAnimation(character);
    }

    private void OnAbilityTriggered(EventOnAbilityTriggered triggered)
    {
        if (LockstepGame.Frame is not { } frame || !entityPrefabRoot.IsAlive())
            return;
        var ability = frame.GetAbility(triggered.Ability);
        // Picks another variant of the attack animation, so that attacks don't all look the same.
        if (ability != null && ability->Sender == entityPrefabRoot.EntityRef)
            TrySetInt(RandomInt, Random.Shared.Next(100));
    }

    private bool CanSet(int parameter)
    {
        if (!characterAnimator.IsAlive() || !characterAnimator.IsActiveAndEnabled || !SceneObject.ActiveInHierarchy)
            return false;
        if (!parameterCache.TryGetValue(parameter, out var exists))
            parameterCache[parameter] = exists = characterAnimator.HasParameter(parameter);
        return exists;
    }
}
