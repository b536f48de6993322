using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Reads two named axes. It always has a value, 0 at rest, so it belongs last among the sources.</summary>
public sealed class BiaxisInputDispatcher : InputDispatcherBase, IConsumableInput<Vector2>
{
    [ControlName] public string horizontalInputName = "Horizontal";
    [ControlName] public string verticalInputName = "Vertical";

    public bool TryConsumeInput(out Vector2 value)
    {
        // Raw, because smoothed keys would steer on for a moment after they are let go.
        value = KeyChoice.TakesKeys ? Vector2.Zero : new(Devices.RawAxis(horizontalInputName), Devices.RawAxis(verticalInputName));
        return true;
    }
}

/// <summary>Reads a stick while its player uses a gamepad.</summary>
public sealed class GamepadInputAxisDispatcher : InputDispatcherBase, IConsumableInput<Vector2>
{
    public int playerIndex;

    /// <summary>Sticks rarely rest in the very middle.</summary>
    public float deadzone = 0.0625f;

    [ControlName] public string horizontalInputName = "AbilityHorizontal";
    [ControlName] public string verticalInputName = "AbilityVertical";

    public bool TryConsumeInput(out Vector2 value)
    {
        value = default;
        if (Devices.LastController != ControllerType.Joystick)
            return false;
        var stick = Devices.Player(playerIndex).Axis2D(horizontalInputName, verticalInputName);
        if (stick.LengthSquared() >= deadzone * deadzone)
            value = stick;
        return true;
    }
}
