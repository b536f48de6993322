using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// Lets a key or a gamepad button hold a special ability's button. While a key is held, the mouse aims; a tap leaves the aim to
/// the assists.
/// </summary>
public sealed unsafe class AbilityControlInputDispatcher : InputDispatcherBase, IConsumableInput<Vector2>
{
    /// <summary>As a share of the range.</summary>
    private const float ShortestAim = 0.05f;

    [ControlName] public string buttonInputName = "";

    /// <summary>The control that lets go of the button without firing.</summary>
    public string cancelInputName = "CancelAim";

    /// <summary>Seconds after which a press is no tap any more.</summary>
    public float tapDuration = 0.18f;

    private SpecialAbilityButtonHandler? _button;
    private PointerEventData? _pointer;
    private double _pressedAt;
    private bool _isHeld;

    private int Ability => _button!.abilityIndex;

    private bool IsMouseAiming => _isHeld && Devices.LastController != ControllerType.Joystick && Clock.UnscaledNow - _pressedAt > tapDuration;

    public bool TryConsumeInput(out Vector2 value)
    {
        value = default;
        if (!IsMouseAiming || !TryPointMouse(out var aim))
            return false;
        value = Camera.Main?.Transform.ToStick(aim) ?? aim;
        return true;
    }

    protected override void OnEnabled() => _button = GetComponent<SpecialAbilityButtonHandler>();

    protected override void OnDisabled() => _isHeld = false;

    protected override void OnFrame()
    {
        var player = Devices.Player(0);
        if (player.ButtonDown(buttonInputName))
            Press();
        // Cancels whatever holds the button, which may also be a drag with the mouse.
        if (player.ButtonDown(cancelInputName) || Devices.WasInterrupted)
            _button!.Cancel();
        // The hero's death or a closed interface may have released the button already.
        _isHeld &= _button!.buttonIsDown;
        _button.UsesPad = !_isHeld;
        if (!_isHeld)
            return;
        if (player.ButtonUp(buttonInputName))
            _button.ButtonUp();
        else if (IsMouseAiming)
            _button.manager!.SetAbilityAimAssist(Ability, false);
    }

    private void Press()
    {
        if (_button!.buttonIsDown || !_button.IsInteractable)
            return;
        // The aim of a tap for which the assists find no target.
        if (TryGuessAim(out var aim))
            _button.manager!.AimAbility(aim, Ability);
        _button.ButtonDown();
        _isHeld = _button.buttonIsDown;
        _pressedAt = Clock.UnscaledNow;
        if (!_isHeld)
            return;
        _pointer ??= new(EventSystem.Current!);
        _button.OnInitializePotentialDrag(_pointer);
    }

    private bool TryGuessAim(out Vector2 aim)
    {
        if (Devices.LastController != ControllerType.Joystick)
            return TryPointMouse(out aim);
        aim = default;
        var hero = _button!.GetLocalPlayer();
        if (hero == null)
            return false;
        var target = LockstepGame.Frame!.GetCharacter(TargetingHelper.GetTarget(LockstepGame.Frame, hero, hero->CharacterTargeting.TargetType));
        if (TargetAim.TryPoint(hero, target, out var way))
        {
            TargetAim.TryReach(hero, target, HeroAbilities.StatsOf(hero, Ability).Range, out aim);
            // Even at a target that touches the hero, a shot needs a direction.
            if (aim.Length() < ShortestAim)
                aim = ShortestAim * way;
            return true;
        }
        var ahead = MathHelper.DirectionFromRotation(hero->Transform2D.Rotation);
        aim = new(ahead.X.AsFloat, ahead.Y.AsFloat);
        return true;
    }

    /// <summary>The place under the mouse, as a share of the ability's range.</summary>
    private bool TryPointMouse(out Vector2 aim)
    {
        aim = default;
        var hero = _button!.GetLocalPlayer();
        if (hero == null || ViewHelper.localPlayerView is not { } view || Camera.Main?.ScreenToGround(Devices.MousePosition) is not { } place)
            return false;
        var way = place - view.Transform.Position;
        var range = HeroAbilities.StatsOf(hero, Ability).Range.AsFloat;
        aim = (new Vector2(way.X, way.Z) / float.Max(range, 1)).ClampedToOne();
        return true;
    }
}
