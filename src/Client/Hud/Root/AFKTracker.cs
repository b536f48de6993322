using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Tells the match that the player is still at the controls, on any device.</summary>
public sealed unsafe class AFKTracker : Behaviour
{
    /// <summary>A worn stick leans a little by itself.</summary>
    private const float StickRest = 0.3f;

    private static readonly GamepadButton[] Buttons = Enum.GetValues<GamepadButton>();
    private static readonly GamepadAxis[] Axes = Enum.GetValues<GamepadAxis>();

    private Vector2 _mouse = Devices.MousePosition;

    /// <summary>The hero keeps attacking by itself, so its player may have nothing to press for a while and isn't away.</summary>
    private static bool IsBesieging
    {
        get
        {
            var hero = ViewHelper.GetLocalLockstepCharacter();
            return hero != null && !hero->AICharacterStatus.IsAI && hero->IsAutoAttacking && HeroAbilities.Cooldown(hero, 0) > 0;
        }
    }

    protected override void OnFrame()
    {
        var hasPointed = Devices.MousePosition != _mouse;
        _mouse = Devices.MousePosition;
        if (hasPointed || Devices.Touches.Count > 0 || Devices.AnyHeld || IsInUse(Devices.Player(0).Gamepad) || IsBesieging)
            LocalInput.TapInputThisFrame = true;
    }

    private static bool IsInUse(Gamepad pad)
    {
        foreach (var button in Buttons)
        {
            if (pad.IsHeld(button))
                return true;
        }
        foreach (var axis in Axes)
        {
            if (MathF.Abs(pad.Axis(axis)) > StickRest)
                return true;
        }
        return false;
    }
}
