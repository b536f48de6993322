using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>May replace the aim of an ability that was tapped.</summary>
/// <param name="autoAim">False once the player aims by hand.</param>
public delegate void AssistAimAction(int abilityIndex, bool autoAim, ref Vector2 aim);

public delegate void AimAction(ref Vector2 aim);

/// <summary>
/// Collects the player's input from all controls of the match's interface. The match reads it from here; previews and aim
/// assists follow the events.
/// </summary>
public sealed unsafe partial class MobaAbilityButtonsManager : Behaviour
{
    // An ability counts as ready this many seconds early, because a press takes as long to reach the match.
    private const float ReadyBefore = 0.15f;

    /// <summary>The pad that appears over a button while it aims.</summary>
    public RectTransform? abilityJoystickRect;

    public CanvasGroup? abilityJoystickCanvasGroup;

    private readonly bool[] abilityInputs = new bool[HeroAbilities.Count];
    private readonly bool[] canAimAssist = new bool[HeroAbilities.Count];
    private readonly HeldPresses _presses = new();

    /// <summary>The ability that the stick has aimed since the latest press or release, or 0.</summary>
    private int _aimedByStick;

    /// <summary>The stick has been at rest since the latest release. Before that, its push may only be left over from that ability.</summary>
    private bool _hasStickRested;

    /// <summary>The special ability whose preview is shown, or 0.</summary>
    private int _previewedSpecial;

    static MobaAbilityButtonsManager() => GameLoop.WasReset += () => (CheckAutoSkillshot, UpdateControllerAttackHelperInput) = (null, null);

    /// <summary>Whether an ability is held, and which.</summary>
    public static BrakkaAction<bool, int> PreviewAttackRange { get; } = new();

    /// <summary>Where a ready ability would go.</summary>
    public static BrakkaAction<Vector2, int> UpdateSkillShotPreview { get; } = new();

    /// <summary>Whether letting go now would cancel.</summary>
    public static BrakkaAction<bool> SkillShotCancel { get; } = new();

    public static AssistAimAction? CheckAutoSkillshot { get; set; }
    public static AimAction? UpdateControllerAttackHelperInput { get; set; }

    public BrakkaAction<InputTargetType> TargetTypeChanged { get; } = new();

    /// <summary>Raised just before the match reads the properties below, so that controls can update them.</summary>
    public BrakkaAction InputNeeded { get; } = new();

    /// <summary>Of length 1, or zero.</summary>
    public Vector2 MovementInput { get; private set; }

    /// <summary>On the ground, as a share of the ability's range.</summary>
    public Vector2 SkillShotInput { get; private set; }

    /// <summary>The aim that is sent with the next tick.</summary>
    public Vector2 InputAim { get; private set; }

    /// <summary>Letting go now fires nothing.</summary>
    public bool IsCancelling { get; private set; }

    /// <summary>The preview of a special ability is on the ground.</summary>
    public bool ShowsSpecial => _previewedSpecial != 0;

    public UpgradeInput UpgradeInput { get; private set; }
    public InputTargetType TargetType { get; private set; }
    public bool ContinueCampaign { get; private set; }

    public bool GetAbilityInput(int i) => i is >= 0 and < HeroAbilities.Count && abilityInputs[i];

    /// <summary>Registers a press, which is held until the hero has acted on it, or withdraws it.</summary>
    public void SetAbilityInput(int i, bool active)
    {
        if (i is < 0 or >= HeroAbilities.Count || active && i > 0 && IsCancelling)
            return;
        _presses.Drop(i);
        (abilityInputs[i], _aimedByStick, _hasStickRested) = (false, 0, false);
        if (!active)
            return;
        // A gamepad's press keeps its aim: its stick springs back afterwards, and would change an aim that is found anew.
        _presses.Hold(new(i, SkillShotInput)
        {
            FindsAim = i > 0 && CanAbilityAimAssist(i) && Devices.LastController != ControllerType.Joystick,
            WasWalking = MovementInput != Vector2.Zero,
        });
        SendPress(i);
    }

    /// <summary>Chooses the press that goes into the next tick.</summary>
    public void OfferPress()
    {
        Array.Clear(abilityInputs);
        InputAim = SkillShotInput;
        if (_presses.Next(ViewHelper.GetLocalLockstepCharacter(), isWalking: MovementInput != Vector2.Zero) is not { } press)
            return;
        SendPress(press.Ability);
        var aim = press.Aim;
        if (press.FindsAim)
            FindAim(press.Ability, isAssisted: true, ref aim);
        InputAim = aim;
    }

    public void ResetInputs()
    {
        Array.Clear(abilityInputs);
        UpgradeInput = default;
    }

    public void SetMovementInput(Vector2 input) => MovementInput = input == Vector2.Zero ? input : Vector2.Normalize(input);

    public void AimAbility(Vector2 aim, int i)
    {
        if (AbilityReady(i))
            UpdateSkillShotPreview.Invoke(aim, i);
        SkillShotInput = aim;
    }

    public bool AbilityReady(int i)
    {
        var hero = ViewHelper.GetLocalLockstepCharacter();
        return hero != null && Looks.Of<HeroDataAsset>(hero->CharacterData) != null && HeroAbilities.Cooldown(hero, i) < ReadyBefore;
    }

    public bool CanAbilityAimAssist(int i) => canAimAssist[int.Clamp(i, 0, HeroAbilities.Count - 1)];

    /// <summary>Each press begins by turning the assists on.</summary>
    public void SetAbilityAimAssist(int i, bool on) => (canAimAssist[int.Clamp(i, 0, HeroAbilities.Count - 1)], _aimedByStick) = (on, 0);

    public void AssistAim(int i)
    {
        var aim = SkillShotInput;
        FindAim(i, CanAbilityAimAssist(i), ref aim);
        SkillShotInput = aim;
    }

    public void SkillShotCanceling(bool cancelling)
    {
        IsCancelling = cancelling;
        SkillShotCancel.Invoke(cancelling);
    }

    public void ActivateJoystick(Vector2 position, bool on)
    {
        abilityJoystickRect?.Position = new(position, 0);
        abilityJoystickCanvasGroup?.Alpha = on ? 1 : 0;
    }

    /// <summary>A special ability that is held keeps its preview, unless the other one is pressed.</summary>
    public void SetPreviewVisible(int i, bool show)
    {
        if (_previewedSpecial != 0 && i != _previewedSpecial && (i == 0 || !show))
            return;
        _previewedSpecial = show ? i : 0;
        SkillShotCanceling(false);
        PreviewAttackRange.Invoke(show, i);
    }

    public void UseUpgradeAbility(int num) => UpgradeInput = new() { Upgrade = true, AbilityNum = num };

    public void ContinueCampaignPressed() => ContinueCampaign = true;
    public void ResetCampaignContinue() => ContinueCampaign = false;

    public void ChangeTargetType(InputTargetType type)
    {
        TargetType = type;
        TargetTypeChanged.Invoke(type);
    }

    public void BasicAttackPressedDown() => SetAbilityInput(0, true);
    public void SpecialAttack(int num) => SetAbilityInput(num + 1, true);
    public void AttackPressedUp(int num) => SetAbilityInput(num, false);
    public void QueuedIconMoved(int num) { }

    protected override void OnEnabled()
    {
        if (LockstepGame.WatchingMatch)
            return;
        SetupButtons();
        this.Listen<EventOnCharacterAppliedUpgrade>(AppliedUpgrade);
        this.Listen<EventOnCharacterCanUpgrade>(CanUpgrade);
        this.Listen<EventOnGameEnded>(GameEnd);
    }

    protected override void OnFrame()
    {
        OnUpdateLocalPlayerUI();
        _hasStickRested |= Devices.Player(0).Axis2D("AbilityHorizontal", "AbilityVertical") == Vector2.Zero;
        // Lets the player close a choice that was opened by mistake, because it blocks the ability buttons. The press that opens
        // the choice is handled later in the frame, so it doesn't close it at once.
        if (InUpgradeMode && (Devices.Player(0).ButtonDown("Upgrade") || Devices.Player(0).ButtonDown("CancelAim")))
            LeaveUpgradeMode();
    }

    /// <summary>A press of a special ability is always one of the basic attack too.</summary>
    private void SendPress(int ability) => abilityInputs[ability] = abilityInputs[0] = true;

    private void FindAim(int ability, bool isAssisted, ref Vector2 aim)
    {
        var usesStick = MobaAutoAimAssist.IsUsingController();
        // An escape that the stick has aimed stays so when the player lets go of the stick.
        if (isAssisted && _aimedByStick != ability
            && TargetAim.TryLeave(ViewHelper.GetLocalLockstepCharacter(), ability, MovementInput, ref aim) && !usesStick)
            return;
        var unaimed = aim;
        CheckAutoSkillshot?.Invoke(ability, isAssisted, ref aim);
        if (usesStick && _hasStickRested && aim != unaimed)
            _aimedByStick = ability;
    }
}
