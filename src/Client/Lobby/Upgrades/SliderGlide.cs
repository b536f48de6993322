using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Moves the slider on its object to a new value along a curve.</summary>
public sealed class SliderGlide : Behaviour
{
    public float Seconds = 0.25f;

    /// <summary>From 0 at time 0 to 1 at time 1.</summary>
    public Curve Curve = Curve.EaseInOut(0, 0, 1, 1);

    private float _start;
    private float _target;
    private float _progress = 1;

    private Slider Slider => field ??= GetComponent<Slider>()!;

    public void GlideTo(float value)
    {
        if (!IsActiveAndEnabled)
            JumpTo(value);
        else if (value != _target)
            (_start, _target, _progress) = (Slider.Value, value, 0);
    }

    public void JumpTo(float value) => (Slider.Value, _target, _progress) = (value, value, 1);

    protected override void OnCreated()
    {
        if (Curve.Keys is not [{ Time: 0, Value: 0 }, .., { Time: 1, Value: 1 }])
        {
            Log.Error("StatBarSpeedCurve is not properly setup/normalized! Inital key and position should be 0 and final key and position should be 1. "
                + "Unexpected behaviour may occur.");
        }
    }

    protected override void OnFrame()
    {
        if (_progress >= 1)
            return;
        _progress = Math.Min(1, _progress + Clock.UnscaledFrameTime / Seconds);
        Slider.Value = float.Lerp(_start, _target, Curve.Evaluate(_progress));
    }
}
