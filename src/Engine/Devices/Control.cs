using System.Diagnostics.CodeAnalysis;

namespace Thornmaw.Engine;

public enum ControlKind
{
    Key,
    Mouse,
    Button,
    AxisUp,
    AxisDown,
}

/// <summary>
/// Something a player can press or push: a key, a mouse button, a gamepad button, or one direction of a gamepad axis.
/// Written as "Key.Space", "Mouse.0", "Button.South", "AxisUp.LeftX".
/// </summary>
public readonly record struct Control(ControlKind Kind, int Code)
{
    public static implicit operator Control(Key key) => new(ControlKind.Key, (int)key);

    public static implicit operator Control(GamepadButton button) => new(ControlKind.Button, (int)button);

    public static Control MouseButton(int button) => new(ControlKind.Mouse, button);

    public static Control Up(GamepadAxis axis) => new(ControlKind.AxisUp, (int)axis);

    public static Control Down(GamepadAxis axis) => new(ControlKind.AxisDown, (int)axis);

    public bool IsOnGamepad => Kind >= ControlKind.Button;

    public static bool TryParse(string text, [NotNullWhen(true)] out Control? control)
    {
        control = null;
        var dot = text.IndexOf('.');
        if (dot < 0 || !Enum.TryParse<ControlKind>(text[..dot], out var kind))
            return false;
        var name = text[(dot + 1)..];
        int? code = kind switch
        {
            ControlKind.Key => Enum.TryParse<Key>(name, out var key) ? (int)key : null,
            ControlKind.Mouse => int.TryParse(name, out var button) ? button : null,
            ControlKind.Button => Enum.TryParse<GamepadButton>(name, out var button) ? (int)button : null,
            _ => Enum.TryParse<GamepadAxis>(name, out var axis) ? (int)axis : null,
        };
        if (code is null)
            return false;
        control = new Control(kind, code.Value);
        return true;
    }

    /// <summary>What a player reads on a button prompt.</summary>
    public string Label => Kind switch
    {
        ControlKind.Key when Code is >= (int)Key.Digit0 and <= (int)Key.Digit9 => $"{Code - (int)Key.Digit0}",
        ControlKind.Key when KeyboardLayout.PrintedOn((Key)Code) is { } printed => $"{printed}",
        ControlKind.Mouse => Code switch { 0 => "Left click", 1 => "Right click", 2 => "Middle click", _ => $"Mouse {Code + 1}" },
        ControlKind.AxisUp or ControlKind.AxisDown when Code <= (int)GamepadAxis.RightY => StickLabel,
        ControlKind.Button when Code <= (int)GamepadButton.North => $"{RoundButtonName} button",
        ControlKind.Button when Code <= (int)GamepadButton.Right => $"D-pad {CodeName.ToLowerInvariant()}",
        _ => Words(CodeName),
    };

    public override string ToString() => $"{Kind}.{CodeName}";

    // "LeftShoulder" and "Keypad0" are for files; people read "Left shoulder" and "Keypad 0".
    private static string Words(string name) =>
        string.Concat(name.Select((letter, i) => i > 0 && !char.IsLower(letter) && char.IsLower(name[i - 1])
            ? $" {char.ToLowerInvariant(letter)}"
            : $"{letter}"));

    private string StickLabel
    {
        get
        {
            var stick = (GamepadAxis)Code is GamepadAxis.LeftX or GamepadAxis.LeftY ? "Left" : "Right";
            var (positive, negative) = (GamepadAxis)Code is GamepadAxis.LeftX or GamepadAxis.RightX ? ("right", "left") : ("up", "down");
            return $"{stick} stick {(Kind == ControlKind.AxisUp ? positive : negative)}";
        }
    }

    // The letter printed on the player's own gamepad, or the button's position if that isn't known.
    private string RoundButtonName => Devices.Gamepads[0].Letters[Code] is { Length: > 0 } letter ? letter : (GamepadButton)Code switch
    {
        GamepadButton.South => "Lower",
        GamepadButton.East => "Right",
        GamepadButton.West => "Left",
        _ => "Upper",
    };

    private string CodeName => Kind switch
    {
        ControlKind.Key => ((Key)Code).ToString(),
        ControlKind.Mouse => Code.ToString(System.Globalization.CultureInfo.InvariantCulture),
        ControlKind.Button => ((GamepadButton)Code).ToString(),
        _ => ((GamepadAxis)Code).ToString(),
    };
}
