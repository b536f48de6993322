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
    // Axes never return to exactly 0, so anything smaller counts as 0.
    private const float Noise = 0.05f;

    // Worn sticks come to rest off centre. The dead zone is round, and input beyond it isn't rescaled, so that aims stay true.
    private const float StickDeadZone = 0.26f;

    /// <summary>Worn sticks and triggers tremble by less than this.</summary>
    private const float Tremble = 0.1f;

    /// <summary>In seconds. After this, nobody is thought to hold a stick that doesn't move.</summary>
    private const float LongestStillness = 2;

    /// <summary>How far an axis is pushed to be chosen on a remapping screen.</summary>
    private const float FarPush = 0.7f;

    private static readonly string[] NoLetters = ["", "", "", ""];

    internal readonly Switches Buttons = new(Enum.GetValues<GamepadButton>().Length);
    private readonly float[] _axes = new float[Enum.GetValues<GamepadAxis>().Length];
    private readonly float[] _lastMovedTo = new float[Enum.GetValues<GamepadAxis>().Length];
    private float _stillSeconds;
    private Control? _pushed;
    private Shake[] _shaking = [];
    private int _moment;
    private float _momentSeconds;

    public bool IsConnected { get; private set; }

    public string Name { get; private set; } = "";

    public bool IsHeld(GamepadButton button) => Buttons.IsHeld((int)button);

    public bool WentDown(GamepadButton button) => Buttons.WentDown((int)button);

    public bool WentUp(GamepadButton button) => Buttons.WentUp((int)button);

    public float Axis(GamepadAxis axis) => _axes[(int)axis];

    /// <summary>What is printed on the four round buttons; nothing where that isn't known.</summary>
    public IReadOnlyList<string> Letters { get; private set; } = NoLetters;

    /// <summary>How the gamepad should shake now; the window passes this on to the hardware.</summary>
    public Shake Shake => _moment < _shaking.Length ? _shaking[_moment] : default;

    /// <summary>Shakes as described, unless it is already shaking harder than that.</summary>
    public void Vibrate(params Shake[] moments)
    {
        if (Shake.Heavy + Shake.Light > moments[0].Heavy + moments[0].Light)
            return;
        (_shaking, _moment, _momentSeconds) = (moments, 0, 0);
    }

    public void Connect(string name = "Gamepad", IReadOnlyList<string>? letters = null) => (IsConnected, Name, Letters) = (true, name, letters ?? NoLetters);

    public void Disconnect()
    {
        if (Buttons.AnyHeld)
            Devices.Interrupt();
        (IsConnected, Letters, _pushed) = (false, NoLetters, null);
        Buttons.ReleaseAll();
        Array.Clear(_axes);
        Array.Clear(_lastMovedTo);
        _shaking = [];
    }

    public void Press(GamepadButton button) => Buttons.Press((int)button);

    public void Release(GamepadButton button) => Buttons.Release((int)button);

    public void SetAxis(GamepadAxis axis, float value)
    {
        if (MathF.Abs(value) > FarPush && MathF.Abs(Axis(axis)) <= FarPush)
            _pushed ??= value > 0 ? Control.Up(axis) : Control.Down(axis);
        _axes[(int)axis] = MathF.Abs(value) < Noise ? 0 : Math.Clamp(value, -1, 1);
    }

    public void SetStick(bool right, Vector2 value)
    {
        if (value.Length() < StickDeadZone)
            value = Vector2.Zero;
        SetAxis(right ? GamepadAxis.RightX : GamepadAxis.LeftX, value.X);
        SetAxis(right ? GamepadAxis.RightY : GamepadAxis.LeftY, value.Y);
    }

    internal void BeginFrame(float seconds)
    {
        Buttons.BeginFrame();
        (Pushed, _pushed) = (_pushed, null);
        _stillSeconds += seconds;
        for (var i = 0; i < _axes.Length; i++)
            if (MathF.Abs(_axes[i] - _lastMovedTo[i]) > Tremble)
                (_lastMovedTo[i], _stillSeconds) = (_axes[i], 0);
        for (_momentSeconds += seconds; _moment < _shaking.Length && _momentSeconds >= _shaking[_moment].Seconds; _moment++)
            _momentSeconds -= _shaking[_moment].Seconds;
    }

    /// <summary>The axis that was pushed far in this frame. One that springs back doesn't count: the gamepad may have lain on it.</summary>
    internal Control? Pushed { get; private set; }

    /// <summary>Nobody holds the gamepad, though it may lie on its stick or have worn springs.</summary>
    internal bool IsLeftAlone => _stillSeconds > LongestStillness && !Buttons.AnyHeld;

    /// <summary>Somebody is using it, rather than leaving it on the table.</summary>
    internal bool IsInUse
    {
        get
        {
            if (Buttons.FirstDown >= 0)
                return true;
            if (IsLeftAlone)
                return false;
            // Only the sticks: a pulled trigger counts as a button, and the gamepad may lie on it.
            foreach (var axis in _axes.AsSpan(0, (int)GamepadAxis.LeftTrigger))
                if (MathF.Abs(axis) > 0.25f)
                    return true;
            return false;
        }
    }
}
