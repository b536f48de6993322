using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// The named axes and buttons as one player moves them. The first player has keyboard, mouse and the first gamepad,
/// every further one a gamepad.
/// </summary>
public sealed class InputPlayer
{
    private const float KeySmoothing = 10;

    private readonly int _index;
    private State[] _states = [];

    internal InputPlayer(int index) => _index = index;

    private struct State
    {
        public float Value;
        public float Smooth;
        public bool Held;
        public bool Down;
        public bool Up;

        /// <summary>Which keys of an axis are held, and which side was pressed last.</summary>
        public bool PullsUp;
        public bool PullsDown;
        public int Newest;

        /// <summary>A stick moved the axis last.</summary>
        public bool IsStick;
    }

    public Gamepad Gamepad => Devices.Gamepads[_index];

    /// <summary>From −1 to 1. Keys jump from one end to the other.</summary>
    public float RawAxis(string name) => Find(name).Value;

    /// <summary>From −1 to 1. Keys take a tenth of a second to reach the end; sticks are read as they are.</summary>
    public float Axis(string name) => Find(name).Smooth;

    public Vector2 Axis2D(string horizontal, string vertical) => new(Axis(horizontal), Axis(vertical));

    public bool ButtonHeld(string name) => Find(name).Held;

    /// <summary>The button went down in this frame.</summary>
    public bool ButtonDown(string name) => Find(name).Down;

    public bool ButtonUp(string name) => Find(name).Up;

    internal void BeginFrame(InputActions actions, float seconds)
    {
        if (_states.Length != actions.All.Count)
            Array.Resize(ref _states, actions.All.Count);
        for (var i = 0; i < _states.Length; i++)
        {
            var action = actions.All[i];
            ref var state = ref _states[i];
            // A gamepad that lies on its stick would move the selection for ever.
            var ignoresSticks = action.Group == InputAction.MenuGroup
                && Gamepad.IsLeftAlone && Devices.LastController != ControllerType.Joystick;
            var (up, stick) = Read(action.Positive, ignoresSticks);
            var (down, otherStick) = Read(action.Negative, ignoresSticks);
            var wasHeld = state.Held;
            if (up > 0 != state.PullsUp || down > 0 != state.PullsDown)
                state.Newest = (up > 0 && !state.PullsUp ? 1 : 0) - (down > 0 && !state.PullsDown ? 1 : 0);
            (state.PullsUp, state.PullsDown) = (up > 0, down > 0);
            // A player who turns round holds both keys for a moment. The newer one wins, or they would cancel each other out.
            state.Value = up >= 1 && down >= 1 ? state.Newest : Math.Clamp(up - down, -1, 1);
            state.Held = Math.Max(up, down) >= 0.5f;
            (state.Down, state.Up) = (state.Held && !wasHeld, !state.Held && wasHeld);
            if (up > 0 || down > 0)
                state.IsStick = stick || otherStick;
            var step = KeySmoothing * seconds;
            state.Smooth = state.IsStick || state.Value * state.Smooth < 0
                ? state.Value
                : state.Smooth + Math.Clamp(state.Value - state.Smooth, -step, step);
        }
    }

    internal void Reset() => _states = [];

    private State Find(string name)
    {
        var index = Devices.Actions.IndexOf(name);
        return (uint)index < _states.Length ? _states[index] : default;
    }

    private (float Value, bool Analog) Read(List<Control> controls, bool ignoresSticks)
    {
        var (value, analog) = (0f, false);
        foreach (var control in controls)
        {
            var part = control.Kind switch
            {
                ControlKind.AxisUp or ControlKind.AxisDown when ignoresSticks => 0,
                ControlKind.Key => _index == 0 && IsOn(Devices.Keys, control.Code) && !IsLetter((Key)control.Code) ? 1 : 0,
                ControlKind.Mouse => _index == 0 && IsOn(Devices.MouseButtons, control.Code) ? 1 : 0,
                ControlKind.Button => IsOn(Gamepad.Buttons, control.Code) ? 1 : 0,
                ControlKind.AxisUp => Math.Max(0, Gamepad.Axis((GamepadAxis)control.Code)),
                _ => Math.Max(0, -Gamepad.Axis((GamepadAxis)control.Code)),
            };
            if (part <= value)
                continue;
            value = part;
            analog = control.Kind >= ControlKind.AxisUp;
        }
        return (value, analog);

        static bool IsLetter(Key key) => Devices.IsTyping && key is not (Key.Return or Key.KeypadEnter or Key.Escape);

        // A tap shorter than a frame counts as held for that frame, or an axis would miss it.
        static bool IsOn(Switches switches, int code) => switches.IsHeld(code) || switches.WentDown(code);
    }
}
