using Raylib_cs;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Asks the operating system for what raylib does not tell: clicks between two frames, and the keyboard's layout.</summary>
internal abstract class SystemInput
{
    /// <summary>The rows of letters from left to right, each with the PC scan code of its first key.</summary>
    private static readonly (int FirstScanCode, Key[] Keys)[] Rows =
    [
        (0x10, [Key.Q, Key.W, Key.E, Key.R, Key.T, Key.Y, Key.U, Key.I, Key.O, Key.P, Key.LeftBracket, Key.RightBracket]),
        (0x1E, [Key.A, Key.S, Key.D, Key.F, Key.G, Key.H, Key.J, Key.K, Key.L, Key.Semicolon, Key.Apostrophe]),
        (0x2C, [Key.Z, Key.X, Key.C, Key.V, Key.B, Key.N, Key.M, Key.Comma, Key.Period, Key.Slash]),
    ];

    // Static, because the system's callbacks carry no object.
    private static readonly bool[] WasPressed = new bool[3];

    /// <summary>Call it once, when the window is open.</summary>
    public static SystemInput Open() => OperatingSystem.IsWindows() ? new WindowsInput() : OperatingSystem.IsMacOS() ? new MacInput() : new X11Input();

    /// <summary>Whether the button has gone down since the last call, even if it is up again.</summary>
    public virtual bool TakePress(MouseButton button)
    {
        var wasPressed = WasPressed[(int)button];
        WasPressed[(int)button] = false;
        return wasPressed;
    }

    public void ReadLayout()
    {
        foreach (var (firstScanCode, keys) in Rows)
        {
            for (var i = 0; i < keys.Length; i++)
                KeyboardLayout.Set(keys[i], TypedBy(keys[i], firstScanCode + i));
        }
    }

    protected static void NotePress(MouseButton button) => WasPressed[(int)button] = true;

    /// <summary>What a key types without modifiers; zero when that is unknown.</summary>
    protected abstract char TypedBy(Key key, int scanCode);
}
