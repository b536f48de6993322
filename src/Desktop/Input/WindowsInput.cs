using System.Runtime.InteropServices;
using Raylib_cs;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Hears button presses by standing before the window's own procedure.</summary>
internal sealed unsafe partial class WindowsInput : SystemInput
{
    private const int WindowProcedure = -4;
    private const uint LeftButtonDown = 0x201;
    private const uint RightButtonDown = 0x204;
    private const uint MiddleButtonDown = 0x207;
    private const uint ScanCodeToVirtualKey = 1;
    private const uint VirtualKeyToCharacter = 2;

    private static nint _former;

    public WindowsInput() => _former = SetWindowLongPtrW((nint)Raylib.GetWindowHandle(), WindowProcedure, &OnMessage);

    // The cast drops the top bit, which marks a dead key.
    protected override char TypedBy(Key key, int scanCode) => (char)MapVirtualKeyW(MapVirtualKeyW((uint)scanCode, ScanCodeToVirtualKey), VirtualKeyToCharacter);

    [UnmanagedCallersOnly]
    private static nint OnMessage(nint window, uint message, nuint first, nint second)
    {
        if (message is LeftButtonDown or RightButtonDown or MiddleButtonDown)
            NotePress(message switch { LeftButtonDown => MouseButton.Left, RightButtonDown => MouseButton.Right, _ => MouseButton.Middle });
        return CallWindowProcW(_former, window, message, first, second);
    }

    [LibraryImport("user32.dll")]
    private static partial nint SetWindowLongPtrW(nint window, int index, delegate* unmanaged<nint, uint, nuint, nint, nint> procedure);

    [LibraryImport("user32.dll")]
    private static partial nint CallWindowProcW(nint procedure, nint window, uint message, nuint first, nint second);

    [LibraryImport("user32.dll")]
    private static partial uint MapVirtualKeyW(uint code, uint mapType);
}
