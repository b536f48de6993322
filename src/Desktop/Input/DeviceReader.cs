using System.Numerics;
using System.Runtime.InteropServices;
using SDL;
using Thornmaw.Engine;
using static SDL.SDL3;

namespace Thornmaw.Desktop;

/// <summary>Feeds what keyboard, mouse and fingers do into <see cref="Devices"/>, in the order in which they do it.</summary>
internal sealed unsafe class DeviceReader
{
    private readonly NativeWindow _window;

    public DeviceReader(NativeWindow window)
    {
        _window = window;
        (Devices.ScreenSize, Devices.HasNotch) = (window.Size, window.HasNotch);
        Devices.UseClipboard(static () => SDL_GetClipboardText() ?? "", static text => SDL_SetClipboardText(text));
        Battery.ReadLevel = ReadBattery;
        KeyCodes.ReadLayout();
        using var touchDevices = SDL_GetTouchDevices();
        for (var i = 0; i < touchDevices?.Count; i++)
            Devices.SupportsTouch |= IsScreen(touchDevices[i]);
    }

    public void Take(in SDL_Event happened)
    {
        switch (happened.Type)
        {
            // What changes while the window is minimised counts once it is back.
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED or SDL_EventType.SDL_EVENT_WINDOW_RESTORED when _window.IsSeen:
                Devices.ScreenSize = _window.Size;
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_SAFE_AREA_CHANGED:
                Devices.HasNotch = _window.HasNotch;
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                Application.SetFocus(true);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                Devices.ReleaseAll();
                Application.SetFocus(false);
                break;
            case SDL_EventType.SDL_EVENT_KEYMAP_CHANGED:
                KeyCodes.ReadLayout();
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN:
                Devices.PressKey(KeyCodes.KeyOf(happened.key.scancode));
                break;
            case SDL_EventType.SDL_EVENT_KEY_UP:
                Devices.ReleaseKey(KeyCodes.KeyOf(happened.key.scancode));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                Devices.Type(Marshal.PtrToStringUTF8((nint)happened.text.text) ?? "");
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                Devices.MoveMouse(PlaceOf(happened.motion.x, happened.motion.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN:
                Devices.MoveMouse(PlaceOf(happened.button.x, happened.button.y));
                Devices.PressMouse(ButtonOf(happened.button.Button));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP:
                Devices.ReleaseMouse(ButtonOf(happened.button.Button));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                Devices.TurnWheel(new(-happened.wheel.x, happened.wheel.y));
                break;
            case >= SDL_EventType.SDL_EVENT_FINGER_DOWN and <= SDL_EventType.SDL_EVENT_FINGER_CANCELED when IsScreen(happened.tfinger.touchID):
                TakeFinger(happened.Type, happened.tfinger);
                break;
        }
    }

    private static void TakeFinger(SDL_EventType type, in SDL_TouchFingerEvent finger)
    {
        Devices.SupportsTouch = true;
        var id = (int)finger.fingerID;
        var place = new Vector2(finger.x, 1 - finger.y) * (Devices.ScreenSize - Vector2.One);
        if (type == SDL_EventType.SDL_EVENT_FINGER_DOWN)
        {
            Devices.BeginTouch(id, place);
            return;
        }
        Devices.MoveTouch(id, place);
        if (type != SDL_EventType.SDL_EVENT_FINGER_MOTION)
            Devices.EndTouch(id, cancelled: type == SDL_EventType.SDL_EVENT_FINGER_CANCELED);
    }

    // A laptop's touchpad reports fingers too, but those don't touch the picture.
    private static bool IsScreen(SDL_TouchID device) =>
        SDL_GetTouchDeviceType(device) is SDL_TouchDeviceType.SDL_TOUCH_DEVICE_DIRECT or SDL_TouchDeviceType.SDL_TOUCH_DEVICE_INVALID;

    private static int ButtonOf(SDLButton button) => button switch
    {
        SDLButton.SDL_BUTTON_LEFT => 0,
        SDLButton.SDL_BUTTON_RIGHT => 1,
        SDLButton.SDL_BUTTON_MIDDLE => 2,
        _ => (int)button - 1,
    };

    private static float? ReadBattery()
    {
        int percent;
        SDL_GetPowerInfo(null, &percent);
        return percent < 0 ? null : percent / 100f;
    }

    // On a high-DPI screen the mouse reports window units, not pixels, and everywhere it counts from the top.
    private Vector2 PlaceOf(float x, float y)
    {
        var density = SDL_GetWindowPixelDensity(_window.Handle);
        return new(x * density, Devices.ScreenSize.Y - 1 - y * density);
    }
}
