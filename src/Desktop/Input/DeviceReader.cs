using System.Numerics;
using Raylib_cs;
using Thornmaw.Engine;
using Key = Thornmaw.Engine.Key;
using Pad = Thornmaw.Engine.GamepadButton;
using PadAxis = Thornmaw.Engine.GamepadAxis;

namespace Thornmaw.Desktop;

/// <summary>Feeds the input of keyboard, mouse and gamepads into <see cref="Devices"/>.</summary>
internal sealed class DeviceReader
{
    private static readonly (KeyboardKey Raylib, Key Key)[] Keys =
    [
        .. Same([.. "ABCDEFGHIJKLMNOPQRSTUVWXYZ".Select(letter => letter.ToString())]),
        .. Same("F1 F2 F3 F4 F5 F6 F7 F8 F9 F10 F11 F12 Left Right Up Down Space Tab Backspace Escape Insert Delete Home End"
            + " PageUp PageDown Apostrophe Comma Minus Period Slash Semicolon Equal LeftBracket RightBracket Backslash Grave"
            + " LeftShift RightShift LeftControl RightControl LeftAlt RightAlt LeftSuper RightSuper"
            + " CapsLock ScrollLock NumLock PrintScreen Pause"),
        .. Enumerable.Range(0, 10).Select(i => (KeyboardKey.Zero + i, Key.Digit0 + i)),
        .. Enumerable.Range(0, 10).Select(i => (KeyboardKey.Kp0 + i, Key.Keypad0 + i)),
        (KeyboardKey.Enter, Key.Return), (KeyboardKey.KpEnter, Key.KeypadEnter), (KeyboardKey.KpDecimal, Key.KeypadDecimal),
        (KeyboardKey.KpDivide, Key.KeypadDivide), (KeyboardKey.KpMultiply, Key.KeypadMultiply),
        (KeyboardKey.KpSubtract, Key.KeypadSubtract), (KeyboardKey.KpAdd, Key.KeypadAdd), (KeyboardKey.KpEqual, Key.KeypadEqual),
        (KeyboardKey.KeyboardMenu, Key.Menu),
    ];

    private static readonly (Raylib_cs.GamepadButton Raylib, Pad Button)[] Buttons =
    [
        (Raylib_cs.GamepadButton.RightFaceDown, Pad.South), (Raylib_cs.GamepadButton.RightFaceRight, Pad.East),
        (Raylib_cs.GamepadButton.RightFaceLeft, Pad.West), (Raylib_cs.GamepadButton.RightFaceUp, Pad.North),
        (Raylib_cs.GamepadButton.LeftFaceUp, Pad.Up), (Raylib_cs.GamepadButton.LeftFaceDown, Pad.Down),
        (Raylib_cs.GamepadButton.LeftFaceLeft, Pad.Left), (Raylib_cs.GamepadButton.LeftFaceRight, Pad.Right),
        (Raylib_cs.GamepadButton.LeftTrigger1, Pad.LeftShoulder), (Raylib_cs.GamepadButton.RightTrigger1, Pad.RightShoulder),
        (Raylib_cs.GamepadButton.LeftTrigger2, Pad.LeftTrigger), (Raylib_cs.GamepadButton.RightTrigger2, Pad.RightTrigger),
        (Raylib_cs.GamepadButton.LeftThumb, Pad.LeftStick), (Raylib_cs.GamepadButton.RightThumb, Pad.RightStick),
        (Raylib_cs.GamepadButton.MiddleLeft, Pad.Select), (Raylib_cs.GamepadButton.MiddleRight, Pad.Start),
        (Raylib_cs.GamepadButton.Middle, Pad.Home),
    ];

    private readonly SystemInput _system = SystemInput.Open();
    private bool _cursorLocked;

    public DeviceReader()
    {
        _system.ReadLayout();
        Devices.UseClipboard(() => Raylib.GetClipboardText_() ?? "", Raylib.SetClipboardText);
        ControlMapper.LoadSaved();
    }

    /// <summary>Runs before each frame of the game.</summary>
    public void Read()
    {
        // The layout may have been changed in another window.
        if (!Application.HasFocus && Raylib.IsWindowFocused())
            _system.ReadLayout();
        Application.SetFocus(Raylib.IsWindowFocused());
        if (WindowLink.IsSeen)
            Devices.ScreenSize = new(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        if (Application.HasFocus)
            ReadKeyboard();
        else
            Devices.ReleaseAll();
        ReadMouse();
        for (var i = 0; i < Devices.MaximumPlayers; i++)
            ReadGamepad(i, Devices.Gamepads[i]);
        if (Devices.CursorLocked == _cursorLocked)
            return;
        _cursorLocked = Devices.CursorLocked;
        if (_cursorLocked)
            Raylib.DisableCursor();
        else
            Raylib.EnableCursor();
    }

    private static void ReadKeyboard()
    {
        // The queue also has keys that went down and up between two frames.
        for (var pressed = Raylib.GetKeyPressed(); pressed != 0; pressed = Raylib.GetKeyPressed())
            foreach (var (raylib, key) in Keys)
                if ((int)raylib == pressed)
                    Devices.PressKey(key);
        foreach (var (raylib, key) in Keys)
        {
            if (Raylib.IsKeyDown(raylib))
                Devices.PressKey(key);
            else
                Devices.ReleaseKey(key);
        }
        for (var letter = Raylib.GetCharPressed(); letter != 0; letter = Raylib.GetCharPressed())
            Devices.Type(char.ConvertFromUtf32(letter));
    }

    private void ReadMouse()
    {
        // On a high-DPI screen the mouse reports window units, not pixels.
        var density = Devices.ScreenSize / new Vector2(Math.Max(1, Raylib.GetScreenWidth()), Math.Max(1, Raylib.GetScreenHeight()));
        var place = Raylib.GetMousePosition() * density;
        Devices.MoveMouse(new(place.X, Devices.ScreenSize.Y - 1 - place.Y));
        Devices.TurnWheel(Raylib.GetMouseWheelMoveV());
        for (var button = 0; button < 3; button++)
        {
            if (_system.TakePress((MouseButton)button))
                Devices.PressMouse(button);
            if (Raylib.IsMouseButtonDown((MouseButton)button))
                Devices.PressMouse(button);
            else
                Devices.ReleaseMouse(button);
        }
    }

    private static void ReadGamepad(int index, Gamepad pad)
    {
        if (!Raylib.IsGamepadAvailable(index))
        {
            if (pad.IsConnected)
                pad.Disconnect();
            return;
        }
        if (!pad.IsConnected)
            pad.Connect(Raylib.GetGamepadName_(index) ?? "");
        foreach (var (raylib, button) in Buttons)
        {
            if (Raylib.IsGamepadButtonDown(index, raylib))
                pad.Press(button);
            else
                pad.Release(button);
        }
        pad.SetStick(right: false, new(Axis(Raylib_cs.GamepadAxis.LeftX), -Axis(Raylib_cs.GamepadAxis.LeftY)));
        pad.SetStick(right: true, new(Axis(Raylib_cs.GamepadAxis.RightX), -Axis(Raylib_cs.GamepadAxis.RightY)));
        // Raylib's desktop build cannot rumble, and logs a warning whenever it is asked to.
        pad.TakeVibration();
        // A trigger at rest reads −1.
        pad.SetAxis(PadAxis.LeftTrigger, (Axis(Raylib_cs.GamepadAxis.LeftTrigger) + 1) / 2);
        pad.SetAxis(PadAxis.RightTrigger, (Axis(Raylib_cs.GamepadAxis.RightTrigger) + 1) / 2);

        float Axis(Raylib_cs.GamepadAxis axis) => Raylib.GetGamepadAxisMovement(index, axis);
    }

    private static IEnumerable<(KeyboardKey, Key)> Same(string names) => Same(names.Split(' '));

    private static IEnumerable<(KeyboardKey, Key)> Same(string[] names) =>
        names.Select(name => (Enum.Parse<KeyboardKey>(name), Enum.Parse<Key>(name)));
}
