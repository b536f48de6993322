using System.Runtime.InteropServices;
using Raylib_cs;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Finds button presses by the system's count of them.</summary>
internal sealed unsafe partial class MacInput : SystemInput
{
    private const string CoreGraphics = "/System/Library/Frameworks/CoreGraphics.framework/CoreGraphics";
    private const string CoreFoundation = "/System/Library/Frameworks/CoreFoundation.framework/CoreFoundation";
    private const int CombinedSessionState = 0;

    /// <summary>Event types for a press of the left, the right and any other button.</summary>
    private static readonly uint[] PressEvents = [1, 3, 25];

    /// <summary>Keys in the order of their virtual key codes.</summary>
    private static readonly Key[] ByKeyCode =
    [
        Key.A, Key.S, Key.D, Key.F, Key.H, Key.G, Key.Z, Key.X, Key.C, Key.V, Key.None, Key.B, Key.Q, Key.W, Key.E, Key.R,
        Key.Y, Key.T, Key.Digit1, Key.Digit2, Key.Digit3, Key.Digit4, Key.Digit6, Key.Digit5, Key.Equal, Key.Digit9, Key.Digit7, Key.Minus,
        Key.Digit8, Key.Digit0, Key.RightBracket, Key.O, Key.U, Key.LeftBracket, Key.I, Key.P, Key.Return, Key.L, Key.J, Key.Apostrophe,
        Key.K, Key.Semicolon, Key.Backslash, Key.Comma, Key.Slash, Key.N, Key.M, Key.Period,
    ];

    private readonly uint[] _presses = [.. PressEvents.Select(static type => CGEventSourceCounterForEventType(CombinedSessionState, type))];
    private readonly bool[] _mayBeOnItsWay = new bool[PressEvents.Length];

    // The count may rise just before the window hears of the press, so a press counts as missed only a frame later. The count
    // is that of all programs.
    public override bool TakePress(MouseButton button)
    {
        var index = (int)button;
        var presses = CGEventSourceCounterForEventType(CombinedSessionState, PressEvents[index]);
        var couldBeMissed = !Raylib.IsMouseButtonDown(button) && Application.HasFocus && Raylib.IsCursorOnScreen();
        var wasMissed = _mayBeOnItsWay[index] && couldBeMissed;
        (_mayBeOnItsWay[index], _presses[index]) = (presses != _presses[index] && couldBeMissed, presses);
        return wasMissed;
    }

    protected override char TypedBy(Key key, int scanCode)
    {
        var press = CGEventCreateKeyboardEvent(0, (ushort)Array.IndexOf(ByKeyCode, key), keyDown: 1);
        if (press == 0)
            return '\0';
        var typed = '\0';
        nuint length = 0;
        CGEventKeyboardGetUnicodeString(press, 1, &length, (ushort*)&typed);
        CFRelease(press);
        return typed;
    }

    [LibraryImport(CoreGraphics)]
    private static partial uint CGEventSourceCounterForEventType(int state, uint eventType);

    [LibraryImport(CoreGraphics)]
    private static partial nint CGEventCreateKeyboardEvent(nint source, ushort keyCode, byte keyDown);

    [LibraryImport(CoreGraphics)]
    private static partial void CGEventKeyboardGetUnicodeString(nint keyEvent, nuint capacity, nuint* length, ushort* text);

    [LibraryImport(CoreFoundation)]
    private static partial void CFRelease(nint item);
}
