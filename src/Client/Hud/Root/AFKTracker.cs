using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Tells the match that somebody is still at the controls, whichever they are.</summary>
public sealed class AFKTracker : Behaviour
{
    /// <summary>A worn stick leans a little by itself.</summary>
    private const float StickRest = 0.3f;

    private static readonly GamepadButton[] Buttons = Enum.GetValues<GamepadButton>();
    private static readonly GamepadAxis[] Axes = Enum.GetValues<GamepadAxis>();

    protected override void OnFrame()
    {
        if (Devices.Touches.Count > 0 || Devices.AnyHeld || IsInUse(Devices.Player(0).Gamepad))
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
