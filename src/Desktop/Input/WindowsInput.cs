using System.Runtime.InteropServices;
using Raylib_cs;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Hears button presses by subclassing the window.</summary>
internal sealed unsafe partial class WindowsInput : SystemInput
{
    private const uint LeftButtonDown = 0x201;
    private const uint RightButtonDown = 0x204;
    private const uint MiddleButtonDown = 0x207;
    private const uint ScanCodeToVirtualKey = 1;
    private const uint VirtualKeyToCharacter = 2;

    public WindowsInput() => _ = SetWindowSubclass((nint)Raylib.GetWindowHandle(), &OnMessage, 0, 0);

    // The cast drops the top bit, which marks a dead key.
    protected override char TypedBy(Key key, int scanCode) => (char)MapVirtualKeyW(MapVirtualKeyW((uint)scanCode, ScanCodeToVirtualKey), VirtualKeyToCharacter);

    [UnmanagedCallersOnly]
    private static nint OnMessage(nint window, uint message, nuint first, nint second, nuint subclassId, nuint data)
    {
        if (message is LeftButtonDown or RightButtonDown or MiddleButtonDown)
            NotePress(message switch { LeftButtonDown => MouseButton.Left, RightButtonDown => MouseButton.Right, _ => MouseButton.Middle });
        return DefSubclassProc(window, message, first, second);
    }

    [LibraryImport("comctl32.dll")]
    private static partial int SetWindowSubclass(
        nint window, delegate* unmanaged<nint, uint, nuint, nint, nuint, nuint, nint> procedure, nuint subclassId, nuint data);

    [LibraryImport("comctl32.dll")]
    private static partial nint DefSubclassProc(nint window, uint message, nuint first, nint second);

    [LibraryImport("user32.dll")]
    private static partial uint MapVirtualKeyW(uint code, uint mapType);
}
