using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>An on-screen keyboard, with which a name can be entered by gamepad or touch.</summary>
public sealed class ScreenKeyboard : Behaviour
{
    private const string Letters = "1234567890abcdefghijklmnopqrstuvwxyz";

    public TextInput Input = null!;

    /// <summary>Holds the keys, and is hidden while a real keyboard is at hand.</summary>
    public Transform Keys = null!;

    public Button KeyTemplate = null!;

    private readonly List<Button> _letterKeys = [];
    private bool _writesCapitals;
    private bool _beginsAnew;
    private string _written = "";

    /// <summary>Whether the field holds a name that the player hasn't typed, which the first letter replaces.</summary>
    private bool _replaces;

    protected override void OnEnabled()
    {
        (_beginsAnew, _written) = (true, "");
        Keys.SceneObject.SetActive(false);
    }

    protected override void OnDisabled() => Devices.AwaitsText = false;

    // Late in the frame, or the key press that has opened the dialog would also end the typing.
    protected override void OnLateFrame()
    {
        // A popup is open, for example to say why the name was refused. Nothing is typed behind it.
        if (EventSystem.IsModal)
        {
            _beginsAnew = true;
            return;
        }
        _replaces |= _beginsAnew && Input.Value != _written;
        var usesLetters = Devices.LastController == ControllerType.Joystick || Devices.Touches.Count > 0;
        // A text field keeps all directions to itself, so whoever takes the gamepad up again is led back to the letters.
        var returnsToLetters = Input.IsEditing && Devices.PressedControl is { IsOnGamepad: true };
        if (usesLetters && (_beginsAnew || returnsToLetters || !Keys.SceneObject.ActiveSelf))
        {
            ShowKeys();
        }
        else if (_beginsAnew && _replaces)
        {
            Input.BeginEdit();
        }
        else if (_beginsAnew || Devices.TypedText != "" && !Input.IsEditing)
        {
            // Begun before the old name goes, so that escape brings it back.
            Input.BeginEdit();
            if (_replaces)
                Change("");
            Input.Continue(_beginsAnew ? "" : Devices.TypedText);
        }
        (_beginsAnew, _written) = (false, Input.Value);
        _replaces &= !Input.IsEditing;
        // A real keyboard may write, too. Not while fingers press the letters: a system may cover those with a keyboard of its own.
        Devices.AwaitsText = Keys.SceneObject.ActiveSelf && !Devices.UsesFingers;
    }

    private void ShowKeys()
    {
        Keys.SceneObject.SetActive(true);
        if (_letterKeys.Count == 0)
        {
            foreach (var letter in Letters)
                _letterKeys.Add(AddKey($"{letter}", () => Write(letter)));
            AddKey("Space", () => Write(' '));
            AddKey("Shift", () => SetCapitals(!_writesCapitals));
            AddKey("Del", () => Change(Input.Value[..Math.Max(0, Input.Value.Length - 1)]));
            AddKey("Clear", () => Change(""));
        }
        SetCapitals(_replaces || Input.Value == "");
        _letterKeys[Letters.IndexOf('a', StringComparison.Ordinal)].Select();
    }

    private Button AddKey(string name, Action press)
    {
        var key = KeyTemplate.SceneObject.Instantiate(Keys).GetComponent<Button>()!;
        (key.SceneObject.Name, CaptionOf(key).Value) = (name, name);
        Listen(key.OnClick, press, Until.Destroyed);
        return key;
    }

    private void Write(char letter)
    {
        var before = _replaces ? "" : Input.Value;
        if (Input.CharacterLimit == 0 || before.Length < Input.CharacterLimit)
            Change(before + (_writesCapitals ? char.ToUpperInvariant(letter) : letter));
        SetCapitals(false);
    }

    private void Change(string name) => (Input.Value, _replaces) = (name, false);

    private void SetCapitals(bool on)
    {
        _writesCapitals = on;
        foreach (var key in _letterKeys)
            CaptionOf(key).Value = on ? key.Name.ToUpperInvariant() : key.Name;
    }

    private static Text CaptionOf(Button key) => key.SceneObject.GetComponentInChildren<Text>()!;
}
