using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Lets the dashes of a line run along it by a curve, once a second.</summary>
public sealed class LineRenderSpeedCurve : Behaviour
{
    private const float Travel = -10;

    /// <summary>How far the dashes have come, from 0 to 1.</summary>
    public Curve? curve;

    /// <summary>Metres.</summary>
    public float width;

    private LineRenderer? _line;
    private Material? _mat;
    private float _value;

    protected override void OnCreated()
    {
        _line = GetComponent<LineRenderer>();
        _mat = _line?.SharedMaterial is { } material && material.HasProperty(ShaderProperty.Direction) ? material : null;
    }

    protected override void OnFrame()
    {
        if (_mat == null)
            return;
        _line!.StartWidth = _line.EndWidth = width;
        _value = _value + Clock.FrameTime > 1 ? 0 : _value + Clock.FrameTime;
        _mat.SetVector(ShaderProperty.Direction, new(0, 0, Travel * float.Clamp(curve?.Evaluate(_value) ?? 0, 0, 1), 0));
    }
}
