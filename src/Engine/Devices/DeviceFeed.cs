using System.Numerics;
using System.Text;

namespace Thornmaw.Engine;

// Here the window and the tests report input. What arrives between two frames counts in the next one.
public static partial class Devices
{
    private static readonly List<Finger> Fingers = [];
    private static readonly StringBuilder Typed = new();
    private static Vector2 _mouse;
    private static Vector2 _nextMouse;
    private static Vector2? _pressedAt;
    private static Vector2 _turned;
    private static Func<string> _readClipboard = static () => _ownClipboard ?? "";
    private static Action<string> _writeClipboard = static text => _ownClipboard = text;
    private static string? _ownClipboard;
    private static bool _isInterrupted;
    private static bool _hasBeenUsed;
    private static InputActions? _actions;

    private sealed class Finger(int id, Vector2 position, bool isIndirect)
    {
        public readonly int Id = id;
        public readonly bool IsIndirect = isIndirect;
        public Vector2 Position = position;
        public Vector2 Seen = position;
        public bool HasBegun;
        public TouchPhase? End;
    }

    public static string Clipboard
    {
        get => _readClipboard();
        set => _writeClipboard(value);
    }

    /// <summary>Puts the system's clipboard in place of the program's own.</summary>
    public static void UseClipboard(Func<string> read, Action<string> write) => (_readClipboard, _writeClipboard) = (read, write);

    public static void PressKey(Key key)
    {
        if (key != Key.None)
            Keys.Press((int)key);
    }

    public static void ReleaseKey(Key key) => Keys.Release((int)key);

    public static void Type(string text)
    {
        if (TakesText)
            Typed.Append(text);
    }

    public static void MoveMouse(Vector2 position) => _nextMouse = position;

    /// <summary>The next frame sees the mouse where the button went down, even if it has moved on since.</summary>
    public static void PressMouse(int button = 0)
    {
        _pressedAt ??= _nextMouse;
        MouseButtons.Press(button);
    }

    public static void ReleaseMouse(int button = 0) => MouseButtons.Release(button);

    public static void TurnWheel(Vector2 lines) => _turned += lines;

    public static void BeginTouch(int fingerId, Vector2 position, bool isIndirect = false)
    {
        // If this finger is still down, the system never reported that it was lifted.
        EndTouch(fingerId, cancelled: true);
        Fingers.Add(new Finger(fingerId, position, isIndirect));
    }

    public static void MoveTouch(int fingerId, Vector2 position)
    {
        if (Find(fingerId) is { } finger)
            finger.Position = position;
    }

    public static void EndTouch(int fingerId, bool cancelled = false)
    {
        if (Find(fingerId) is { } finger)
            finger.End = cancelled ? TouchPhase.Cancelled : TouchPhase.Ended;
    }

    /// <summary>Releases everything that is held, because a window without the focus isn't told of releases.</summary>
    public static void ReleaseAll()
    {
        _isInterrupted = true;
        Keys.ReleaseAll();
        MouseButtons.ReleaseAll();
        foreach (var pad in Pads)
            pad.Buttons.ReleaseAll();
        foreach (var finger in Fingers)
            finger.End ??= TouchPhase.Cancelled;
    }

    /// <summary>Says that something held is released before the next frame, and not by the player.</summary>
    internal static void Interrupt() => _isInterrupted = true;

    internal static void BeginFrame(float seconds)
    {
        (WasInterrupted, _isInterrupted) = (_isInterrupted, false);
        Keys.BeginFrame();
        MouseButtons.BeginFrame();
        foreach (var pad in Pads)
            pad.BeginFrame(seconds);
        var mouse = _pressedAt ?? _nextMouse;
        var mouseMoved = mouse != _mouse;
        (_mouse, _pressedAt) = (mouse, null);
        (Scroll, _turned) = (_turned, Vector2.Zero);
        TypedText = Typed.Length == 0 ? "" : Typed.ToString();
        Typed.Clear();
        UpdateTouches();
        foreach (var player in AllPlayers)
            player.BeginFrame(Actions, seconds);

        if (Keys.FirstDown >= 0)
            Use(ControllerType.Keyboard);
        if (mouseMoved || MouseButtons.FirstDown >= 0 || Scroll != Vector2.Zero || CurrentTouches.Count > 0)
            Use(ControllerType.Mouse);
        foreach (var pad in Pads)
            if (pad.IsInUse)
                Use(ControllerType.Joystick);
        // Operating systems move the mouse along with a finger, so only a mouse button shows that the player is using the mouse.
        UsesFingers = CurrentTouches.Count > 0
            || (_hasBeenUsed ? UsesFingers && LastController == ControllerType.Mouse && MouseButtons.FirstDown < 0 : SupportsTouch);

        static void Use(ControllerType controller) => (LastController, _hasBeenUsed) = (controller, true);
    }

    internal static void Reset()
    {
        ReleaseAll();
        Keys.BeginFrame();
        Keys.BeginFrame();
        MouseButtons.BeginFrame();
        MouseButtons.BeginFrame();
        foreach (var pad in Pads)
        {
            pad.Disconnect();
            pad.Buttons.BeginFrame();
            pad.Buttons.BeginFrame();
        }
        (WasInterrupted, _isInterrupted) = (false, false);
        foreach (var player in AllPlayers)
            player.Reset();
        Fingers.Clear();
        CurrentTouches.Clear();
        Typed.Clear();
        KeyboardLayout.Clear();
        _actions = null;
        (_mouse, _nextMouse, _pressedAt, _turned, Scroll, TypedText) = (default, default, null, default, default, "");
        (ScreenSize, HasMouse, SupportsTouch, HasNotch, CursorLocked) = (new(1920, 1080), true, false, false, false);
        (LastController, IsTyping, AwaitsText, UsesFingers, _hasBeenUsed) = (ControllerType.Keyboard, false, false, false, false);
    }

    // A finger is seen beginning and ending in two different frames, however short the tap was. The next tap of the
    // same finger waits until the one before is gone.
    private static void UpdateTouches()
    {
        foreach (var touch in CurrentTouches)
            if (touch.IsOver)
                Fingers.Remove(Fingers.Find(finger => finger.Id == touch.FingerId)!);
        CurrentTouches.Clear();
        foreach (var finger in Fingers)
        {
            if (IsCurrent(finger.Id))
                continue;
            // A touch begins where the finger came down, however far it has moved since.
            var place = finger.HasBegun ? finger.Position : finger.Seen;
            var phase = !finger.HasBegun ? TouchPhase.Began : finger.End ?? (place == finger.Seen ? TouchPhase.Stationary : TouchPhase.Moved);
            CurrentTouches.Add(new Touch(finger.Id, place, place - finger.Seen, phase, finger.IsIndirect));
            finger.HasBegun = true;
            finger.Seen = place;
        }

        static bool IsCurrent(int id)
        {
            foreach (var touch in CurrentTouches)
                if (touch.FingerId == id)
                    return true;
            return false;
        }
    }

    private static Finger? Find(int id)
    {
        for (var i = Fingers.Count - 1; i >= 0; i--)
            if (Fingers[i].Id == id && Fingers[i].End is null)
                return Fingers[i];
        return null;
    }
}
