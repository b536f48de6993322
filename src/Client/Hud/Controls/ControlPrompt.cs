using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Shows the key or gamepad button for what is beside it. Hidden while the player uses a touch screen.</summary>
public sealed class ControlPrompt : Behaviour
{
    /// <summary>The control's name in assets/controls.txt.</summary>
    public string controlName = "";

    /// <summary>Shows the control for the axis's negative direction.</summary>
    public bool isNegative;

    public Text? label;

    /// <summary>Shown instead of the label for gamepad buttons that have an icon.</summary>
    public Image? picture;

    public CanvasGroup? group;

    private (Control Control, int Layout, IReadOnlyList<string> Letters)? _shown;

    /// <summary>The first key, or gamepad button, of a named control.</summary>
    internal static Control? Find(string controlName, bool isNegative, bool onGamepad)
    {
        if (Devices.Actions.Find(controlName) is not { } action)
            return null;
        foreach (var control in isNegative ? action.Negative : action.Positive)
        {
            if (control.IsOnGamepad == onGamepad)
                return control;
        }
        return null;
    }

    internal static string ShortName(Control control) => control.Kind != ControlKind.Button ? control.Label : (GamepadButton)control.Code switch
    {
        GamepadButton.LeftShoulder => Printed("LB", "L1", "L"),
        GamepadButton.RightShoulder => Printed("RB", "R1", "R"),
        GamepadButton.LeftStick => Printed("LS", "L3", "LS"),
        GamepadButton.RightStick => Printed("RS", "R3", "RS"),
        GamepadButton.LeftTrigger => Printed("LT", "L2", "ZL"),
        GamepadButton.RightTrigger => Printed("RT", "R2", "ZR"),
        _ => control.Label,
    };

    internal static Sprite? PictureOf(Control control) =>
        control.Kind == ControlKind.Button ? Resources.Load<Sprite>($"icons/pad/{(GamepadButton)control.Code}") : null;

    // Whoever prints a cross or a B on the lowest round button has other names for these, too.
    private static string Printed(string usual, string withCross, string withB) =>
        Devices.Gamepads[0].Letters[0] switch { "Cross" => withCross, "B" => withB, _ => usual };

    protected override void OnEnabled()
    {
        _shown = null;
        Refresh();
    }

    protected override void OnFrame() => Refresh();

    private void Refresh()
    {
        var control = Devices.UsesFingers ? null : Find(controlName, isNegative, Devices.LastController == ControllerType.Joystick);
        if (group != null)
            group.Alpha = control == null ? 0 : 1;
        if (control == null || _shown == (control.Value, KeyboardLayout.Version, Devices.Gamepads[0].Letters))
            return;
        _shown = (control.Value, KeyboardLayout.Version, Devices.Gamepads[0].Letters);
        var sprite = PictureOf(control.Value);
        if (picture != null)
        {
            picture.Sprite = sprite;
            picture.SceneObject.SetActive(sprite != null);
        }
        if (label != null)
        {
            label.Value = sprite != null ? "" : ShortName(control.Value);
            label.SceneObject.SetActive(sprite == null);
        }
    }
}
