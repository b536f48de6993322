using System.Numerics;

namespace Thornmaw.Engine;

public enum GamepadButton
{
    /// <summary>The four round buttons by their place, since every maker prints other letters on them.</summary>
    South,
    East,
    West,
    North,
    Up,
    Down,
    Left,
    Right,
    LeftShoulder,
    RightShoulder,
    LeftTrigger,
    RightTrigger,
    LeftStick,
    RightStick,
    Select,
    Start,
    Home,
}

/// <summary>Sticks run from −1 to 1, right and up being positive; triggers from 0 to 1.</summary>
public enum GamepadAxis
{
    LeftX,
    LeftY,
    RightX,
    RightY,
    LeftTrigger,
    RightTrigger,
}

/// <summary>One gamepad. The window presses its buttons and moves its sticks; the game reads them by named actions.</summary>
public sealed class Gamepad
{
    // No axis ever comes back to exactly 0.
    private const float Noise = 0.05f;

    // Worn sticks rest well off their middle. The zone is round and doesn't scale what lies beyond, so that aims stay true.
    private const float StickDeadZone = 0.22f;

    internal readonly Switches Buttons = new(Enum.GetValues<GamepadButton>().Length);
    private readonly float[] _axes = new float[Enum.GetValues<GamepadAxis>().Length];

    public bool IsConnected { get; private set; }

    public string Name { get; private set; } = "";

    public bool IsHeld(GamepadButton button) => Buttons.IsHeld((int)button);

    public bool WentDown(GamepadButton button) => Buttons.WentDown((int)button);

    public bool WentUp(GamepadButton button) => Buttons.WentUp((int)button);

    public float Axis(GamepadAxis axis) => _axes[(int)axis];

    /// <summary>A wish to shake, from 0 to 1 and for so many seconds, until whoever has the device takes it.</summary>
    public (float Strength, float Seconds) Vibration { get; private set; }

    public void Vibrate(float strength, float seconds)
    {
        if (strength >= Vibration.Strength)
            Vibration = (strength, seconds);
    }

    public (float Strength, float Seconds) TakeVibration()
    {
        var wish = Vibration;
        Vibration = default;
        return wish;
    }

    public void Connect(string name = "Gamepad") => (IsConnected, Name) = (true, name);

    public void Disconnect()
    {
        IsConnected = false;
        Buttons.ReleaseAll();
        Array.Clear(_axes);
    }

    public void Press(GamepadButton button) => Buttons.Press((int)button);

    public void Release(GamepadButton button) => Buttons.Release((int)button);

    public void SetAxis(GamepadAxis axis, float value) =>
        _axes[(int)axis] = MathF.Abs(value) < Noise ? 0 : Math.Clamp(value, -1, 1);

    public void SetStick(bool right, Vector2 value)
    {
        if (value.Length() < StickDeadZone)
            value = Vector2.Zero;
        SetAxis(right ? GamepadAxis.RightX : GamepadAxis.LeftX, value.X);
        SetAxis(right ? GamepadAxis.RightY : GamepadAxis.LeftY, value.Y);
    }

    /// <summary>Somebody is using it, rather than leaving it on the table.</summary>
    internal bool IsInUse
    {
        get
        {
            if (Buttons.FirstDown >= 0)
                return true;
            foreach (var axis in _axes)
                if (MathF.Abs(axis) > 0.25f)
                    return true;
            return false;
        }
    }
}
