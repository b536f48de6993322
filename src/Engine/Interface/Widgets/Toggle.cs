namespace Thornmaw.Engine;

/// <summary>A switch that stays on or off. In a group, turning one on turns the others off.</summary>
public class Toggle : Selectable, IPointerClickHandler, ISubmitHandler
{
    private bool _isOn;
    private ToggleGroup? _group;
    private Graphic? _mark;
    private string _label = "";
    [Stored] private Text? _labelText;

    [Stored] public EngineEvent<bool> OnValueChanged { get; } = new();

    /// <summary>Shown while the toggle is on.</summary>
    [Stored]
    public Graphic? Mark
    {
        get => _mark;
        set
        {
            _mark = value;
            ShowMark(0);
        }
    }

    /// <summary>Setting it from code raises <see cref="OnValueChanged"/> too.</summary>
    [Stored]
    public bool IsOn
    {
        get => _isOn;
        set => Set(value, tell: true);
    }

    [Stored]
    public ToggleGroup? Group
    {
        get => _group.OrNothing();
        set
        {
            _group?.Leave(this);
            _group = value;
            if (IsActiveAndEnabled)
                value?.Join(this);
        }
    }

    /// <summary>Text beside the box, for toggles without lettering of their own.</summary>
    [Stored]
    public string Label
    {
        get => _label;
        set
        {
            _label = value;
            if (_labelText.IsAlive())
                _labelText.Value = value;
        }
    }

    public void SetWithoutNotify(bool on) => Set(on, tell: false);

    public void Switch()
    {
        if (IsActiveAndEnabled && IsInteractable)
            IsOn = !_isOn;
    }

    public virtual void OnPointerClick(PointerEventData data)
    {
        if (data.Button == PointerButton.Left)
            Switch();
    }

    public virtual void OnSubmit(BaseEventData data) => Switch();

    protected override void OnCreated()
    {
        if (!TargetGraphic.IsAlive() && GetComponent<Graphic>() is null)
            Build();
        base.OnCreated();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Group?.Join(this);
        ShowMark(0);
    }

    protected override void OnDisabled()
    {
        Group?.Leave(this);
        base.OnDisabled();
    }

    protected override void ShowState(SelectionState state, bool instant)
    {
        base.ShowState(state, instant);
        ShowMark(instant ? 0 : Colors.FadeDuration);
    }

    private void Set(bool on, bool tell)
    {
        if (_isOn == on)
            return;
        var group = IsActiveAndEnabled ? Group : null;
        if (!on && group is { AllowSwitchOff: false } && group.IsLastOn(this))
            return;
        _isOn = on;
        if (on)
            group?.TurnOthersOff(this, tell);
        ShowMark(0.12f);
        if (tell)
            OnValueChanged.Invoke(on);
    }

    private void ShowMark(float seconds)
    {
        if (!_mark.IsAlive())
            return;
        var tint = Color.White.WithAlpha(!_isOn ? 0 : IsInteractable ? 1 : 0.4f);
        _mark.FadeTint(tint, seconds);
        FadeBelow(_mark.Transform, tint, seconds);
    }

    // A box with a mark, and the whole rectangle to press.
    private void Build()
    {
        var size = Math.Min(RectTransform.Rect.Height, 44);
        var touch = SceneObject.AddComponent<Image>();
        touch.Color = Color.Clear;
        var box = Parts.Shape("Box", Transform, "Box", Pin.Left, new(size, size));
        var mark = Parts.Shape("Mark", box.Transform, "BoxMark", Pin.Fill, new(-12, -12));
        var check = Parts.Add<Image>("Check", mark.Transform, Pin.Fill, new(-6, -6));
        (check.Sprite, check.Color) = (Sprite.Load("icons/check"), Theme.Current.Color("Bark"));
        (box.RayTarget, mark.RayTarget, check.RayTarget) = (false, false, false);
        (TargetGraphic, Mark) = (box, mark);
        if (_label == "")
            return;
        _labelText = Parts.Label("Label", Transform, "Body", _label, TextAlign.Left);
        _labelText.RectTransform.OffsetMin = new(size + 16, 0);
    }
}
