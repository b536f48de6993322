using System.Runtime.InteropServices;
using Raylib_cs;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Hears button presses while Xlib decodes them for the window's own connection.</summary>
internal sealed unsafe partial class X11Input : SystemInput
{
    private const string Xlib = "libX11.so.6";
    private const int ButtonPress = 4;
    private const int KeyCodeOfScanCodeZero = 8;
    private const uint CoreKeyboard = 0x100;
    private const uint LastLatin1KeySymbol = 0xFF;

    private static delegate* unmanaged<nint, nint, byte*, int> _decode;

    private readonly nint _display = glXGetCurrentDisplay();

    public X11Input()
    {
        if (_display != 0)
            _decode = XESetWireToEvent(_display, ButtonPress, &OnButtonPress);
    }

    protected override char TypedBy(Key key, int scanCode)
    {
        // The state's first byte is the layout in use.
        var state = stackalloc byte[32];
        if (_display == 0 || XkbGetState(_display, CoreKeyboard, state) != 0)
            return '\0';
        var symbol = XkbKeycodeToKeysym(_display, (byte)(KeyCodeOfScanCodeZero + scanCode), state[0], 0);
        return symbol <= LastLatin1KeySymbol ? (char)symbol : '\0';
    }

    // On the wire, the event's second byte is the button: left, middle, right, then the wheel.
    [UnmanagedCallersOnly]
    private static int OnButtonPress(nint display, nint decoded, byte* wire)
    {
        if (wire[1] is >= 1 and <= 3)
            NotePress(wire[1] switch { 1 => MouseButton.Left, 2 => MouseButton.Middle, _ => MouseButton.Right });
        return _decode(display, decoded, wire);
    }

    [LibraryImport("libGL.so.1")]
    private static partial nint glXGetCurrentDisplay();

    [LibraryImport(Xlib)]
    private static partial delegate* unmanaged<nint, nint, byte*, int> XESetWireToEvent(
        nint display, int eventType, delegate* unmanaged<nint, nint, byte*, int> decode);

    [LibraryImport(Xlib)]
    private static partial int XkbGetState(nint display, uint device, byte* state);

    [LibraryImport(Xlib)]
    private static partial nuint XkbKeycodeToKeysym(nint display, byte keyCode, int group, int level);
}
