namespace Thornmaw.Engine;

/// <summary>Something to press. Without a picture of its own it looks like the theme's button.</summary>
public class Button : Selectable, IPointerClickHandler, ISubmitHandler
{
    private string _label = "";
    private Sprite? _icon;
    [Stored] private Text? _labelText;
    [Stored] private Image? _iconImage;

    [Stored] public EngineEvent OnClick { get; } = new();

    /// <summary>Writes on the button, for buttons without lettering of their own.</summary>
    [Stored]
    public string Label
    {
        get => _label;
        set
        {
            _label = value;
            RefreshFace();
        }
    }

    /// <summary>A picture beside the label, or in place of it.</summary>
    [Stored]
    public Sprite? Icon
    {
        get => _icon;
        set
        {
            _icon = value;
            RefreshFace();
        }
    }

    /// <summary>Presses the button from code; one that is switched off stays silent.</summary>
    public void Click()
    {
        if (IsActiveAndEnabled && IsInteractable)
            OnClick.Invoke();
    }

    public virtual void OnPointerClick(PointerEventData data)
    {
        if (data.Button == PointerButton.Left)
            Click();
    }

    public virtual void OnSubmit(BaseEventData data)
    {
        if (!IsActiveAndEnabled || !IsInteractable)
            return;
        ShowState(SelectionState.Pressed, instant: false);
        Delay(Colors.FadeDuration, () => RefreshState());
        Click();
    }

    protected override void OnCreated()
    {
        if (!TargetGraphic.IsAlive() && GetComponent<Graphic>() is null)
            SceneObject.AddComponent<Image>().Style = "Button";
        base.OnCreated();
        RefreshFace();
    }

    // Shows a label or icon that was set while the button was hidden, as on a popup that is used again.
    protected override void OnEnabled()
    {
        base.OnEnabled();
        RefreshFace();
    }

    protected override void ShowState(SelectionState state, bool instant)
    {
        base.ShowState(state, instant);
        // A gold button turns grey when it is disabled, and dark letters can't be read on grey.
        if (IsGolden && _labelText.IsAlive())
            _labelText.Font = state == SelectionState.Disabled ? "Button" : "ButtonDark";
    }

    private void RefreshFace()
    {
        if (!SceneObject.ActiveInHierarchy)
            return;
        var size = RectTransform.Rect.Size;
        if (_icon is not null && !_iconImage.IsAlive())
            (_iconImage = Parts.Add<Image>("Icon", Transform, Pin.Center)).RayTarget = false;
        if (_iconImage.IsAlive())
        {
            var length = Math.Min(size.X, size.Y) * 0.56f;
            (_iconImage.Sprite, _iconImage.KeepAspect, _iconImage.Enabled) = (_icon, true, _icon is not null);
            _iconImage.RectTransform.Pin = _label == "" ? Pin.Center : Pin.Left;
            _iconImage.RectTransform.SizeDelta = new(length, length);
            _iconImage.RectTransform.AnchoredPosition = new(_label == "" ? 0 : size.Y * 0.3f, size.Y * 0.04f);
        }
        if (_label != "" && !_labelText.IsAlive())
            _labelText = Parts.Label("Label", Transform, IsGolden ? "ButtonDark" : "Button", _label, TextAlign.Center);
        if (!_labelText.IsAlive())
            return;
        _labelText.Value = _label;
        (_labelText.Size, _labelText.AutoSize) = (Math.Clamp(size.Y * 0.36f, 16, 56), true);
        // Leaves out the thick lower rim, so that the label is centred on the button's face.
        var left = _icon is null ? 16 : size.Y * 0.85f;
        (_labelText.RectTransform.OffsetMin, _labelText.RectTransform.OffsetMax) = (new(left, 6), new(-16, 0));
    }

    private bool IsGolden => TargetGraphic is Image { Style: "GoldButton" };
}
