using System.Text.RegularExpressions;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// Words an instruction for the device that was used last. "[a;b;c]" becomes a for keys, b for gamepads and c for touch
/// screens; "{Ability0}" becomes the key or button of that control and "{-MoveVertical}" that of its other direction; "||"
/// breaks the line.
/// </summary>
public sealed partial class DeviceText : Behaviour
{
    private (Hand Hand, int Layout, IReadOnlyList<string> Letters) _shown;

    private enum Hand
    {
        Keys,
        Gamepad,
        Fingers,
    }

    [Stored]
    public string Source
    {
        get;
        set
        {
            field = value;
            if (IsActiveAndEnabled)
                Show();
        }
    } = "";

    private static Hand LastHand => Devices.LastController == ControllerType.Joystick ? Hand.Gamepad : Devices.UsesFingers ? Hand.Fingers : Hand.Keys;

    /// <summary>The instruction as keyboard players read it, without markup.</summary>
    public static string ForKeys(string source) => Tags().Replace(Word(source, Hand.Keys), "");

    /// <summary>The mistakes in an instruction's markup.</summary>
    internal static IEnumerable<string> FaultsOf(string source)
    {
        foreach (Match control in Controls().Matches(source))
            if (Devices.Actions.Find(control.Groups[2].Value) is null)
                yield return $"controls.txt has no control '{control.Groups[2].Value}'; there are {Devices.Actions.Names}.";
        foreach (Match icon in Icons().Matches(source))
            if (Resources.Load<Sprite>($"icons/{icon.Groups[1].Value}") is null)
                yield return $"There is no picture 'icons/{icon.Groups[1].Value}'.";
        if (Choices().Replace(source, "").Contains('['))
            yield return "Between [ and ] stand three wordings with ; between them: for keys, for gamepads and for fingers.";
    }

    protected override void OnEnabled() => Show();

    // The player may have changed keys in the settings, which disable this text's canvas group while they are open.
    protected override void OnCanvasGroupChanged() => Show();

    protected override void OnFrame()
    {
        if (_shown != (LastHand, KeyboardLayout.Version, Devices.Gamepads[0].Letters))
            Show();
    }

    private void Show() => (GetComponent<Text>()!.Value, _shown) =
        (Word(Source, LastHand), (LastHand, KeyboardLayout.Version, Devices.Gamepads[0].Letters));

    private static string Word(string source, Hand hand)
    {
        var words = Choices().Replace(source, choice => choice.Groups[1 + (int)hand].Value);
        return Controls().Replace(words, control => NameOf(control.Groups[2].Value, control.Groups[1].Length > 0, hand)).Replace("||", "\n");
    }

    private static string NameOf(string action, bool isNegative, Hand hand)
    {
        if (ControlPrompt.Find(action, isNegative, hand == Hand.Gamepad) is not { } control)
            return $"the button for \"{Devices.Actions.Find(action)?.Label}\"";
        return ControlPrompt.PictureOf(control) != null
            ? $"<size=+10><icon=pad/{(GamepadButton)control.Code}></size>"
            : $"<color=Gold><b>{Text.Escape(ControlPrompt.ShortName(control))}</b></color>";
    }

    [GeneratedRegex(@"\[([^;\]]*);([^;\]]*);([^;\]]*)\]")]
    private static partial Regex Choices();

    [GeneratedRegex(@"\{(-?)(\w+)\}")]
    private static partial Regex Controls();

    [GeneratedRegex("<icon=([^>]*)>")]
    private static partial Regex Icons();

    [GeneratedRegex("<[^>]*>")]
    private static partial Regex Tags();
}
