using System.Numerics;

namespace Thornmaw.Engine;

public enum ControllerType
{
    Keyboard,
    Mouse,
    Joystick,
}

/// <summary>
/// The state of all input devices in this frame. The window feeds in what the hardware reports, tests and tools what a script
/// says. Positions are pixels from the bottom left of the screen.
/// </summary>
public static partial class Devices
{
    public const int MaximumPlayers = 4;

    internal static readonly Switches Keys = new(Enum.GetValues<Key>().Length);
    internal static readonly Switches MouseButtons = new(8);
    private static readonly Gamepad[] Pads = [new(), new(), new(), new()];
    private static readonly InputPlayer[] AllPlayers = [new(0), new(1), new(2), new(3)];
    private static readonly List<Touch> CurrentTouches = [];

    /// <summary>The actions that <see cref="Axis"/>, <see cref="ButtonHeld"/> and the like find by name.</summary>
    public static InputActions Actions => _actions ??= new();

    public static Vector2 ScreenSize { get; set; } = new(1920, 1080);

    public static bool HasMouse { get; set; } = true;

    public static bool SupportsTouch { get; set; }

    /// <summary>A camera, a round corner or the system itself covers a part of the window.</summary>
    public static bool HasNotch { get; set; }

    /// <summary>The game wants the pointer hidden and held in the window.</summary>
    public static bool CursorLocked { get; set; }

    /// <summary>A text field has the keyboard: keys type letters, and only return and escape still trigger actions.</summary>
    public static bool IsTyping { get; set; }

    /// <summary>A text field will take what is typed, even before it has the keyboard.</summary>
    public static bool AwaitsText { get; set; }

    /// <summary>Somebody may write now. At all other times the window reports keys alone, and no text.</summary>
    public static bool TakesText => IsTyping || AwaitsText;

    /// <summary>What was released in this frame wasn't let go by the player: the window lost the focus, or the gamepad was pulled out.</summary>
    public static bool WasInterrupted { get; private set; }

    /// <summary>What a player touched last; touching the screen counts as a mouse.</summary>
    public static ControllerType LastController { get; private set; }

    /// <summary>What a player touched last was the screen, or there is one to touch and nothing has been used yet.</summary>
    public static bool UsesFingers { get; private set; }

    public static IReadOnlyList<Touch> Touches => CurrentTouches;

    /// <summary>The mouse, or the first finger on the screen.</summary>
    public static Vector2 MousePosition => CurrentTouches.Count > 0 ? CurrentTouches[0].Position : _mouse;

    /// <summary>Lines scrolled by the mouse wheel in this frame; turning it forwards counts as up.</summary>
    public static Vector2 Scroll { get; private set; }

    /// <summary>What was typed in this frame, in the language of the keyboard.</summary>
    public static string TypedText { get; private set; } = "";

    public static IReadOnlyList<Gamepad> Gamepads => Pads;

    /// <summary>The first player is always there; the others come with their gamepads.</summary>
    public static int PlayerCount
    {
        get
        {
            var count = 1;
            for (var i = 1; i < Pads.Length; i++)
                if (Pads[i].IsConnected)
                    count = i + 1;
            return count;
        }
    }

    public static InputPlayer Player(int index) => AllPlayers[index];

    /// <summary>Left 0, right 1, middle 2. The first finger on the screen holds the left button.</summary>
    public static bool MouseHeld(int button) =>
        MouseButtons.IsHeld(button) || button == 0 && CurrentTouches.Count > 0 && !CurrentTouches[0].IsOver;

    /// <summary>The button went down in this frame.</summary>
    public static bool MouseDown(int button) =>
        MouseButtons.WentDown(button) || button == 0 && CurrentTouches.Count > 0 && CurrentTouches[0].Phase == TouchPhase.Began;

    public static bool MouseUp(int button) =>
        MouseButtons.WentUp(button) || button == 0 && CurrentTouches.Count > 0 && CurrentTouches[0].IsOver;

    public static bool KeyHeld(Key key) => Keys.IsHeld((int)key);

    /// <summary>The key went down in this frame.</summary>
    public static bool KeyDown(Key key) => Keys.WentDown((int)key);

    public static bool KeyUp(Key key) => Keys.WentUp((int)key);

    /// <summary>Any key or mouse button is held.</summary>
    public static bool AnyHeld => Keys.AnyHeld || MouseButtons.AnyHeld || MouseHeld(0);

    public static float Axis(string name) => AllPlayers[0].Axis(name);

    public static float RawAxis(string name) => AllPlayers[0].RawAxis(name);

    public static bool ButtonHeld(string name) => AllPlayers[0].ButtonHeld(name);

    public static bool ButtonDown(string name) => AllPlayers[0].ButtonDown(name);

    public static bool ButtonUp(string name) => AllPlayers[0].ButtonUp(name);

    /// <summary>The control that somebody pressed or pushed in this frame: what a remapping screen waits for.</summary>
    public static Control? PressedControl
    {
        get
        {
            if (Keys.FirstDown >= 0)
                return (Key)Keys.FirstDown;
            if (MouseButtons.FirstDown >= 0)
                return Control.MouseButton(MouseButtons.FirstDown);
            foreach (var pad in Pads)
            {
                if (pad.Buttons.FirstDown >= 0)
                    return (GamepadButton)pad.Buttons.FirstDown;
                if (pad.Pushed is { } pushed)
                    return pushed;
            }
            return null;
        }
    }
}
