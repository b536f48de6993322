using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Reads two named axes. It always has a value: placed last, it brings whatever it steers to rest.</summary>
public sealed class BiaxisInputDispatcher : InputDispatcherBase, IConsumableInput<Vector2>
{
    public string horizontalInputName = "Horizontal";
    public string verticalInputName = "Vertical";

    private bool ready;
    private Vector2 axisInput;

    public bool TryConsumeInput(out Vector2 value)
    {
        value = ready ? axisInput : default;
        return ready;
    }

    // Raw, because smoothed keys would steer on for a moment after they are let go.
    protected override void OnFrame()
    {
        ready = true;
        axisInput = new(Devices.RawAxis(horizontalInputName), Devices.RawAxis(verticalInputName));
    }
}

/// <summary>Reads a stick while its player uses a gamepad.</summary>
public sealed class GamepadInputAxisDispatcher : InputDispatcherBase, IConsumableInput<Vector2>
{
    public int playerIndex;

    /// <summary>Sticks rarely rest in the very middle.</summary>
    public float deadzone = 0.0625f;

    public string horizontalInputName = "AbilityHorizontal";
    public string verticalInputName = "AbilityVertical";

    private bool ready;
    private Vector2 axisInput;

    public bool TryConsumeInput(out Vector2 value)
    {
        value = ready ? axisInput : default;
        return ready;
    }

    protected override void OnFrame()
    {
        ready = Devices.LastController == ControllerType.Joystick;
        if (!ready)
            return;
        axisInput = Devices.Player(playerIndex).Axis2D(horizontalInputName, verticalInputName);
        if (axisInput.LengthSquared() < deadzone * deadzone)
            axisInput = Vector2.Zero;
    }
}
