using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Lets a name be written without a keyboard: letters to choose from appear for gamepads and fingers.</summary>
public sealed class ScreenKeyboard : Behaviour
{
    private const string Letters = "1234567890abcdefghijklmnopqrstuvwxyz";

    public TextInput Input = null!;

    /// <summary>Holds the keys, and is hidden while a real keyboard is at hand.</summary>
    public Transform Keys = null!;

    public Button KeyTemplate = null!;

    private readonly List<Button> _letterKeys = [];
    private bool _writesCapitals;
    private bool _hasJustOpened;

    protected override void OnEnabled()
    {
        _hasJustOpened = true;
        Keys.SceneObject.SetActive(false);
    }

    // Late, or the key that has opened the dialog would also end the writing.
    protected override void OnLateFrame()
    {
        if ((Devices.LastController == ControllerType.Joystick || Devices.Touches.Count > 0) && !Keys.SceneObject.ActiveSelf)
        {
            ShowKeys();
        }
        else if (_hasJustOpened)
        {
            Input.Select();
            Input.BeginEdit();
        }
        else if (Devices.TypedText != "" && !Input.IsEditing)
        {
            Input.Continue(Devices.TypedText);
        }
        _hasJustOpened = false;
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
            AddKey("Del", () => Input.Value = Input.Value[..Math.Max(0, Input.Value.Length - 1)]);
            AddKey("Clear", () => Input.Value = "");
        }
        SetCapitals(Input.Value == "");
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
        if (Input.CharacterLimit == 0 || Input.Value.Length < Input.CharacterLimit)
            Input.Value += _writesCapitals ? char.ToUpperInvariant(letter) : letter;
        SetCapitals(false);
    }

    private void SetCapitals(bool on)
    {
        _writesCapitals = on;
        foreach (var key in _letterKeys)
            CaptionOf(key).Value = on ? key.Name.ToUpperInvariant() : key.Name;
    }

    private static Text CaptionOf(Button key) => key.SceneObject.GetComponentInChildren<Text>()!;
}
