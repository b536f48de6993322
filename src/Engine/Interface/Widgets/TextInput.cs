namespace Thornmaw.Engine;

/// <summary>What may be typed.</summary>
public enum InputContent
{
    Anything,
    WholeNumber,
    Decimal,
    LettersAndDigits,
    Email,
    Password,
}

/// <summary>A line to type in. A click or submit starts typing; return, escape or a press elsewhere ends it.</summary>
public class TextInput : Selectable, IPointerClickHandler, IDragHandler, IInitializePotentialDragHandler, ISubmitHandler, IUpdateSelectedHandler
{
    private const float FirstRepeat = 0.4f;
    private const float NextRepeat = 0.035f;
    private const float BlinkTime = 0.53f;

    private static readonly Key[] RepeatedKeys = [Key.Left, Key.Right, Key.Backspace, Key.Delete];

    private readonly TextEditor _editor = new();
    [Stored] private RectTransform? _caret;
    [Stored] private RectTransform? _selection;
    private InputContent _content;
    private string _before = "";
    private Key _heldKey;
    private double _nextRepeat;
    private double _lastChange;

    /// <summary>Shows what was typed; built with everything else when there is none.</summary>
    [Stored] public Text? TextLabel { get; set; }

    /// <summary>Shown while the line is empty.</summary>
    [Stored] public Text? PlaceholderLabel { get; set; }

    [Stored] public string Placeholder { get; set; } = "";

    [Stored] public EngineEvent<string> OnValueChanged { get; } = new();

    /// <summary>Typing has ended, in whatever way.</summary>
    [Stored] public EngineEvent<string> OnEndEdit { get; } = new();

    /// <summary>Typing has ended with return.</summary>
    [Stored] public EngineEvent<string> OnSubmitted { get; } = new();

    [Stored]
    public InputContent Content
    {
        get => _content;
        set
        {
            _content = value;
            Show();
        }
    }

    /// <summary>0 for no limit.</summary>
    [Stored]
    public int CharacterLimit
    {
        get => _editor.Limit;
        set => _editor.Limit = value;
    }

    [Stored]
    public string Value
    {
        get => _editor.Text;
        set
        {
            if (_editor.Text == value)
                return;
            SetWithoutNotify(value);
            OnValueChanged.Invoke(value);
        }
    }

    public bool IsEditing { get; private set; }

    public TextInput() => _editor.Accepts = Accepts;

    public void SetWithoutNotify(string value)
    {
        _editor.SetText(value);
        Show();
    }

    public void BeginEdit()
    {
        if (IsEditing || !IsActiveAndEnabled || !IsInteractable)
            return;
        Select();
        IsEditing = true;
        _before = Value;
        Devices.IsTyping = true;
        _editor.SelectAll();
        Show();
    }

    /// <summary>Starts editing at the end of the text, with what a player has typed without pressing the line first.</summary>
    public void Continue(string typed)
    {
        BeginEdit();
        _editor.MoveTo(Value.Length);
        _editor.Insert(typed);
        Show();
        OnValueChanged.Invoke(Value);
    }

    public void EndEdit(bool keep = true)
    {
        if (!IsEditing)
            return;
        IsEditing = false;
        Devices.IsTyping = false;
        if (!keep)
            Value = _before;
        _editor.MoveTo(Value.Length);
        Show();
        OnEndEdit.Invoke(Value);
    }

    public void OnInitializePotentialDrag(PointerEventData data) => data.UseDragThreshold = false;

    public override void OnPointerDown(PointerEventData data)
    {
        var wasEditing = IsEditing;
        base.OnPointerDown(data);
        if (data.Button != PointerButton.Left)
            return;
        BeginEdit();
        if (!wasEditing && data.ClickCount < 2)
            return;
        if (data.ClickCount == 2)
            _editor.SelectWordAt(IndexAt(data));
        else if (data.ClickCount > 2)
            _editor.SelectAll();
        else
            _editor.MoveTo(IndexAt(data), select: Shift);
        Show();
    }

    public void OnPointerClick(PointerEventData data) { }

    public void OnDrag(PointerEventData data)
    {
        if (!IsEditing)
            return;
        _editor.MoveTo(IndexAt(data), select: true);
        Show();
    }

    public void OnSubmit(BaseEventData data) => BeginEdit();

    public override void OnDeselect(BaseEventData data)
    {
        EndEdit();
        base.OnDeselect(data);
    }

    public void OnUpdateSelected(BaseEventData data)
    {
        if (!IsEditing)
            return;
        var text = Value;
        var (caret, anchor) = (_editor.Caret, _editor.Anchor);
        if (Devices.TypedText != "" && !Control)
            _editor.Insert(Devices.TypedText);
        Command();
        foreach (var key in RepeatedKeys)
            if (IsStruck(key))
                Strike(key);
        if (text != Value)
            OnValueChanged.Invoke(Value);
        if (text != Value || caret != _editor.Caret || anchor != _editor.Anchor)
            Show();

        if (Devices.ButtonDown("Cancel"))
        {
            EndEdit(keep: false);
        }
        // Return ends the writing, whatever the player has chosen to confirm with: another key may be a letter.
        else if ((Devices.ButtonDown("Submit") || Devices.KeyDown(Key.Return)) && data.EventSystem.Guard.TrySubmit(this))
        {
            EndEdit();
            OnSubmitted.Invoke(Value);
        }
    }

    protected override bool HidesSelection => base.HidesSelection && !IsEditing;

    protected override void OnCreated()
    {
        if (!TextLabel.IsAlive())
            Build();
        base.OnCreated();
        Show();
    }

    protected override void OnDisabled()
    {
        EndEdit();
        base.OnDisabled();
    }

    protected override void OnLateFrame()
    {
        if (!IsEditing || !_caret.IsAlive())
            return;
        var shown = (Clock.UnscaledNow - _lastChange) % (BlinkTime * 2) < BlinkTime;
        if (_caret.SceneObject.ActiveSelf != shown)
            _caret.SceneObject.SetActive(shown);
    }

    private static bool Shift => Devices.KeyHeld(Key.LeftShift) || Devices.KeyHeld(Key.RightShift);

    private static bool Control => Devices.KeyHeld(Key.LeftControl) || Devices.KeyHeld(Key.RightControl)
        || Devices.KeyHeld(Key.LeftSuper) || Devices.KeyHeld(Key.RightSuper);

    private void Command()
    {
        if (Devices.KeyDown(Key.Home))
            _editor.MoveTo(0, Shift);
        if (Devices.KeyDown(Key.End))
            _editor.MoveTo(Value.Length, Shift);
        if (!Control)
            return;
        if (Devices.KeyDown(KeyboardLayout.KeyOf('A')))
            _editor.SelectAll();
        if (Devices.KeyDown(KeyboardLayout.KeyOf('V')))
            _editor.Insert(Devices.Clipboard);
        // A hidden password can't be copied.
        if (_content == InputContent.Password || _editor.Selected == "")
            return;
        if (Devices.KeyDown(KeyboardLayout.KeyOf('C')) || Devices.KeyDown(KeyboardLayout.KeyOf('X')))
            Devices.Clipboard = _editor.Selected;
        if (Devices.KeyDown(KeyboardLayout.KeyOf('X')))
            _editor.Erase(0, word: false);
    }

    private void Strike(Key key)
    {
        switch (key)
        {
            case Key.Left:
                _editor.Step(-1, Control, Shift);
                break;
            case Key.Right:
                _editor.Step(1, Control, Shift);
                break;
            case Key.Backspace:
                _editor.Erase(-1, Control);
                break;
            default:
                _editor.Erase(1, Control);
                break;
        }
    }

    private bool IsStruck(Key key)
    {
        var now = Clock.UnscaledNow;
        if (Devices.KeyDown(key))
        {
            (_heldKey, _nextRepeat) = (key, now + FirstRepeat);
            return true;
        }
        if (_heldKey != key || !Devices.KeyHeld(key) || now < _nextRepeat)
            return false;
        _nextRepeat = now + NextRepeat;
        return true;
    }

    private bool Accepts(string text, int at, char character) => _content switch
    {
        InputContent.WholeNumber => char.IsAsciiDigit(character) || character == '-' && at == 0,
        InputContent.Decimal => char.IsAsciiDigit(character) || character == '-' && at == 0 || character == '.' && !text.Contains('.'),
        InputContent.LettersAndDigits => char.IsLetterOrDigit(character),
        InputContent.Email => char.IsAsciiLetterOrDigit(character) || "@.!#$%&'*+-/=?^_`{|}~".Contains(character),
        _ => true,
    };

    private int IndexAt(PointerEventData data) =>
        TextLabel!.RectTransform.TryScreenToLocal(data.Position, out var local) ? TextLabel.SourceAt(local.X) : Value.Length;

    private void Show()
    {
        if (!TextLabel.IsAlive())
            return;
        _lastChange = Clock.UnscaledNow;
        TextLabel.Value = _content == InputContent.Password ? new string('•', Value.Length) : Value;
        if (PlaceholderLabel.IsAlive())
        {
            PlaceholderLabel.Value = Placeholder;
            PlaceholderLabel.Enabled = Value == "";
        }
        if (!_caret.IsAlive() || !_selection.IsAlive())
            return;
        var (left, right) = (TextLabel.CaretAt(_editor.Start).X, TextLabel.CaretAt(_editor.End).X);
        _caret.AnchoredPosition = new(TextLabel.CaretAt(_editor.Caret).X - TextLabel.RectTransform.Rect.Min.X, 0);
        _selection.AnchoredPosition = new(left - TextLabel.RectTransform.Rect.Min.X, 0);
        _selection.SizeDelta = new(right - left, _selection.SizeDelta.Y);
        _caret.SceneObject.SetActive(IsEditing);
        _selection.SceneObject.SetActive(IsEditing && right > left);
        KeepCaretInSight();
        RefreshState();
    }

    // Scrolls the text by as little as it takes to show the caret, and back when there is room again.
    private void KeepCaretInSight()
    {
        var (label, view) = (TextLabel!.RectTransform, TextLabel.RectTransform.Parent as RectTransform);
        if (view is null || TextLabel.Align != TextAlign.Left)
            return;
        var (width, caret) = (view.Rect.Width - 4, _caret!.AnchoredPosition.X);
        var shift = Math.Clamp(label.AnchoredPosition.X, -caret, Math.Max(-caret, width - caret));
        var end = TextLabel.CaretAt(Value.Length).X - label.Rect.Min.X;
        label.AnchoredPosition = new(Math.Min(0, Math.Max(shift, width - end)), label.AnchoredPosition.Y);
    }

    private void Build()
    {
        if (GetComponent<Graphic>() is null)
            SceneObject.AddComponent<Image>().Style = "Field";
        var view = Parts.Add<RectClip>("View", Transform, Pin.Fill, new(-36, -8));
        PlaceholderLabel = Parts.Label("Placeholder", view.Transform, "Body", Placeholder, TextAlign.Left);
        PlaceholderLabel.Color = new(1, 1, 1, 0.4f);
        var label = Parts.Label("Text", view.Transform, "Body", "", TextAlign.Left);
        TextLabel = label;
        var height = Math.Min(40, RectTransform.Rect.Height - 16);
        _selection = Parts.Shape("Selection", label.Transform, "Selection", Pin.Left, new(0, height)).RectTransform;
        var caret = Parts.Add<Image>("Caret", label.Transform, Pin.Left, new(3, height));
        caret.Color = Theme.Current.Color("Gold");
        _caret = caret.RectTransform;
        (caret.RayTarget, _selection.SceneObject.GetComponent<Image>()!.RayTarget) = (false, false);
    }
}
