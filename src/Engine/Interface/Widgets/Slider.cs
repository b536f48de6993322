namespace Thornmaw.Engine;

public enum SliderDirection
{
    LeftToRight,
    RightToLeft,
    BottomToTop,
    TopToBottom,
}

/// <summary>A value between two ends that players drag. Without parts of its own it builds a track, a filling and a knob.</summary>
public class Slider : Selectable, IDragHandler, IInitializePotentialDragHandler
{
    private float _minValue;
    private float _maxValue = 1;
    private float _value;

    [Stored] public EngineEvent<float> OnValueChanged { get; } = new();

    [Stored] public SliderDirection Direction { get; set; }

    /// <summary>Grows with the value: by its fill amount if it has one, else by its anchors.</summary>
    [Stored] public Image? FillImage { get; set; }

    /// <summary>Moves with the value between the ends of its parent.</summary>
    [Stored] public RectTransform? Handle { get; set; }

    [Stored]
    public float MinValue
    {
        get => _minValue;
        set
        {
            _minValue = value;
            Value = _value;
        }
    }

    [Stored]
    public float MaxValue
    {
        get => _maxValue;
        set
        {
            _maxValue = value;
            Value = _value;
        }
    }

    [Stored]
    public float Value
    {
        get => _value;
        set => Set(value, tell: true);
    }

    /// <summary>The value as a fraction of the way from one end to the other.</summary>
    public float NormalizedValue
    {
        get => _maxValue == _minValue ? 0 : (_value - _minValue) / (_maxValue - _minValue);
        set => Value = float.Lerp(_minValue, _maxValue, value);
    }

    public void SetWithoutNotify(float value) => Set(value, tell: false);

    public virtual void OnInitializePotentialDrag(PointerEventData data) => data.UseDragThreshold = false;

    public override void OnPointerDown(PointerEventData data)
    {
        base.OnPointerDown(data);
        Follow(data);
    }

    public virtual void OnDrag(PointerEventData data) => Follow(data);

    /// <summary>Along its own axis a step changes the value; across, it leaves the slider.</summary>
    public override void OnMove(AxisEventData data)
    {
        var sign = data.MoveDirection switch
        {
            MoveDirection.Left when Axis == 0 => -1,
            MoveDirection.Right when Axis == 0 => 1,
            MoveDirection.Down when Axis == 1 => -1,
            MoveDirection.Up when Axis == 1 => 1,
            _ => 0,
        };
        if (sign == 0 || !IsInteractable)
            base.OnMove(data);
        else
            Value += sign * (IsReversed ? -1 : 1) * (_maxValue - _minValue) / 10;
    }

    protected override void OnCreated()
    {
        if (FillImage is null && Handle is null && GetComponent<Graphic>() is null)
            Build();
        base.OnCreated();
        Show();
    }

    private int Axis => Direction <= SliderDirection.RightToLeft ? 0 : 1;

    private bool IsReversed => Direction is SliderDirection.RightToLeft or SliderDirection.TopToBottom;

    private void Set(float value, bool tell)
    {
        value = Math.Clamp(value, Math.Min(_minValue, _maxValue), Math.Max(_minValue, _maxValue));
        if (_value == value)
            return;
        _value = value;
        Show();
        if (tell)
            OnValueChanged.Invoke(value);
    }

    private void Follow(PointerEventData data)
    {
        if (data.Button != PointerButton.Left || !IsInteractable)
            return;
        var track = Handle.OrNothing()?.Parent as RectTransform ?? FillImage.OrNothing()?.RectTransform.Parent as RectTransform ?? RectTransform;
        if (!track.TryScreenToLocal(data.Position, out var local))
            return;
        var part = Math.Clamp(track.Rect.FractionOf(local)[Axis], 0, 1);
        NormalizedValue = IsReversed ? 1 - part : part;
    }

    private void Show()
    {
        var (from, to) = IsReversed ? (1 - NormalizedValue, 1f) : (0f, NormalizedValue);
        if (FillImage.IsAlive())
        {
            if (FillImage.Fill != ImageFill.None)
                FillImage.FillAmount = NormalizedValue;
            else
                Anchor(FillImage.RectTransform, from, to);
        }
        if (Handle.IsAlive())
            Anchor(Handle, IsReversed ? from : to, IsReversed ? from : to);
    }

    private void Anchor(RectTransform part, float from, float to)
    {
        var (min, max) = (part.AnchorMin, part.AnchorMax);
        (min[Axis], max[Axis]) = (from, to);
        (part.AnchorMin, part.AnchorMax) = (min, max);
    }

    private void Build()
    {
        var (wide, thick) = (Axis == 0, MathF.Min(16, RectTransform.Rect.Size[1 - Axis]));
        var knob = MathF.Min(40, RectTransform.Rect.Size[1 - Axis]);
        SceneObject.AddComponent<Image>().Color = Color.Clear;
        var line = wide ? Pin.FillMiddle : Pin.FillCenter;
        var track = Parts.Shape("Track", Transform, "Track", line, wide ? new(0, thick) : new(thick, 0));
        // The knob never leaves the track, so it runs on a rail that is shorter by its own size.
        var rail = Parts.Add<RectTransform>("Rail", Transform, Pin.Fill, wide ? new(-knob, 0) : new(0, -knob));
        FillImage = Parts.Shape("Fill", rail, "TrackFill", line, wide ? new(knob - 6, thick - 6) : new(thick - 6, knob - 6));
        var handle = Parts.Shape("Handle", rail, "Knob", Pin.Center, new(knob, knob));
        Handle = handle.RectTransform;
        TargetGraphic = handle;
        (track.RayTarget, FillImage.RayTarget, handle.RayTarget) = (false, false, false);
    }
}
