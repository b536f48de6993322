using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// The button of a special ability: press to see its reach, drag to aim, let go to fire. A tap leaves the aim to the
/// assists; after a long drag it is the player's alone.
/// </summary>
public sealed unsafe class SpecialAbilityButtonHandler : AbilityButtonHandler, IInitializePotentialDragHandler, IDragHandler
{
    /// <summary>The share of the pad's radius that a pointer moves before it aims.</summary>
    private const float AimThreshold = 0.25f;

    public Transform? mainCameraTransform;

    /// <summary>The pad that appears over the button while it aims.</summary>
    public RectTransform? abilityJoystickRect;

    public CanvasGroup? abilityJoystickCanvasGroup;

    /// <summary>The pad's knob.</summary>
    public Image? abilityJoystickImage;

    public Image? abilityJoystickBgImage;

    private readonly List<IConsumableInput<Vector2>> m_consumables = [];
    private AbilityData? abilityData;
    private bool bufferInputPress;
    private bool canDrag;
    private bool joystickEnabled;
    private Vector2 skillShotInput;

    /// <summary>The player holds the button, and nothing has cancelled the press.</summary>
    public bool buttonIsDown { get; private set; }

    /// <summary>Whether the pad appears while the button is held. False when a key or a gamepad button holds it.</summary>
    public bool UsesPad { get; set; } = true;

    private bool JoystickEnabled
    {
        set
        {
            if (joystickEnabled == value)
                return;
            joystickEnabled = value;
            if (abilityJoystickCanvasGroup != null)
                manager!.SwapCanvas(abilityJoystickCanvasGroup, value);
            if (value && abilityJoystickRect != null)
                abilityJoystickRect.Position = Transform.Position;
        }
    }

    public override void ButtonDown()
    {
        if (!CanBePressed || manager!.IsChoosingUpgrade)
            return;
        bufferInputPress = buttonIsDown = true;
        ShowKnob(Vector2.Zero);
        manager.SetAbilityAimAssist(abilityIndex, true);
        if (manager.AbilityReady(abilityIndex))
            PressAbility();
    }

    public void ButtonUp()
    {
        // On a slow machine, the aim may have moved far since the last picture. Only the mouse and fingers aim here: the stick of a
        // gamepad that is bumped in this moment would put the aim on the hero's feet.
        if (canDrag && !manager!.CanAbilityAimAssist(abilityIndex))
        {
            if (Devices.LastController != ControllerType.Joystick)
                ReadAim();
            manager.AimAbility(skillShotInput, abilityIndex);
        }
        LetGo(fire: buttonIsDown);
    }

    /// <summary>Lets go without firing. When nothing is held, an earlier press that waits for its cooldown stays.</summary>
    public void Cancel()
    {
        if (buttonIsDown)
            ClearInput();
    }

    public override void ClearInput() => LetGo(fire: false);

    public void OnInitializePotentialDrag(PointerEventData? data)
    {
        if (data is { Button: not PointerButton.Left })
        {
            data.PointerDrag = null;
            return;
        }
        canDrag = data != null && buttonIsDown;
        if (FindAbility() is not { } ability)
        {
            canDrag = false;
            // A key may be pressed while the match is still loading.
            if (ViewHelper.localPlayerView.IsAlive())
                Log.Error("Could not Get Ability Data to see if ability needed skillshot UI", this);
        }
        else if (!ability.Skillshot)
            canDrag = false;
        if (!canDrag && data != null)
            data.PointerDrag = null;
    }

    public void OnDrag(PointerEventData data)
    {
        if (abilityJoystickBgImage == null || !abilityJoystickBgImage.RectTransform.TryScreenToLocal(data.Position, out var local))
            return;
        if (Vector2.Distance(data.Position, data.PressPosition) > AimThreshold * abilityJoystickBgImage.RectTransform.ScreenRect.Size.X / 2)
            manager!.SetAbilityAimAssist(abilityIndex, false);
        if (manager!.CanAbilityAimAssist(abilityIndex))
            return;
        var pad = abilityJoystickBgImage.RectTransform.Rect;
        var stick = (2 * (local - pad.Center) / pad.Size).ClampedToOne();
        ShowKnob(stick);
        Aim(stick);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        m_consumables.Clear();
        SceneObject.GetComponents(m_consumables);
        mainCameraTransform = mainCameraTransform.OrNothing() ?? Camera.Main?.Transform;
        if (mainCameraTransform == null)
            Enabled = false;
    }

    protected override void OnFrame()
    {
        if (bufferInputPress && manager!.AbilityReady(abilityIndex))
            PressAbility();
        // The other special ability was used meanwhile, which hid this one's preview.
        else if (buttonIsDown && !bufferInputPress && !manager!.ShowsSpecial)
            manager.SetPreviewVisible(abilityIndex, true);
        // Aims during the cooldown too: an ability released just before it is ready still goes where it was aimed.
        if (!canDrag)
            return;
        JoystickEnabled = UsesPad;
        manager!.AssistAim(abilityIndex);
        if (manager.CanAbilityAimAssist(abilityIndex))
            skillShotInput = manager.SkillShotInput;
        manager.AimAbility(skillShotInput, abilityIndex);
    }

    protected override void OnLateFrame() => ReadAim();

    private void ReadAim()
    {
        // While a thumb aims on the pad, no other source counts: a gamepad that only walks would report 0.
        if (!IsInteractable || joystickEnabled)
            return;
        foreach (var source in m_consumables)
        {
            if (!source.TryConsumeInput(out var stick))
                continue;
            Aim(stick);
            return;
        }
    }

    private void PressAbility()
    {
        bufferInputPress = false;
        if (FindAbility() is { Skillshot: true })
        {
            manager!.AssistAim(abilityIndex);
            manager.AimAbility(manager.SkillShotInput, abilityIndex);
        }
        manager!.SetPreviewVisible(abilityIndex, true);
    }

    private void LetGo(bool fire)
    {
        if (manager == null)
            return;
        JoystickEnabled = false;
        bufferInputPress = buttonIsDown = canDrag = false;
        manager.SetAbilityInput(abilityIndex, fire);
        manager.SetPreviewVisible(abilityIndex, false);
    }

    private void Aim(Vector2 stick) => skillShotInput = mainCameraTransform.ToGround(stick);

    private void ShowKnob(Vector2 stick)
    {
        if (abilityJoystickImage != null && abilityJoystickBgImage != null)
            abilityJoystickImage.RectTransform.AnchoredPosition = stick * abilityJoystickBgImage.RectTransform.Rect.Size / 2;
    }

    private AbilityData? FindAbility() => abilityData ??= HeroAbilities.Of(GetLocalPlayer(), abilityIndex);
}
