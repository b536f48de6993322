namespace Thornmaw.Engine;

/// <summary>Shows how far something has come. The filling glides to a new value in a fifth of a second.</summary>
public sealed class ProgressBar : InterfaceBehaviour
{
    private const float GlideTime = 0.2f;

    private float _value;
    private float _shown;
    private float _speed;

    /// <summary>Grows with the value; built together with a track when there is none.</summary>
    [Stored] public Image? FillImage { get; set; }

    [Stored] public bool Glides { get; set; } = true;

    /// <summary>From 0 to 1.</summary>
    [Stored]
    public float Value
    {
        get => _value;
        set
        {
            _value = Math.Clamp(value, 0, 1);
            _speed = Math.Max(MathF.Abs(_value - _shown) / GlideTime, 0.01f);
            if (!Glides || !IsActiveAndEnabled)
                Show(_value);
        }
    }

    protected override void OnCreated()
    {
        if (!FillImage.IsAlive())
        {
            if (GetComponent<Graphic>() is null)
                SceneObject.AddComponent<Image>().Style = "Track";
            FillImage = Parts.Shape("Fill", Transform, "TrackFill", Pin.Fill, new(-8, -8));
        }
        Show(_value);
    }

    protected override void OnFrame()
    {
        if (_shown == _value)
            return;
        var step = _speed * Clock.UnscaledFrameTime;
        Show(_shown + Math.Clamp(_value - _shown, -step, step));
    }

    private void Show(float value)
    {
        _shown = value;
        if (!FillImage.IsAlive())
            return;
        if (FillImage.Fill != ImageFill.None)
        {
            FillImage.FillAmount = value;
            return;
        }
        FillImage.RectTransform.AnchorMax = FillImage.RectTransform.AnchorMax with { X = value };
        FillImage.Enabled = value > 0;
    }
}
