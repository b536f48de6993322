using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Lets a body grow and fade, over the seconds since it was shown.</summary>
public sealed class Swell : Behaviour
{
    public Curve Width = Curve.Parse("0 0, .2 1");
    public Curve Height = Curve.Parse("0 0, .2 1");
    public Gradient? Color;

    /// <summary>Seconds that <see cref="Color"/> takes from one end to the other.</summary>
    public float Duration = 1;

    private MeshRenderer _surface = null!;
    private double _start;

    protected override void OnCreated() => _surface = GetComponent<MeshRenderer>()!;

    protected override void OnEnabled()
    {
        _start = Clock.Now;
        OnLateFrame();
    }

    protected override void OnLateFrame()
    {
        var time = (float)(Clock.Now - _start);
        Transform.LocalScale = Vector3.Max(new(Width.Evaluate(time), Height.Evaluate(time), Width.Evaluate(time)), new(0.001f));
        _surface.Enabled = time < Duration;
        if (Color != null)
            _surface.Material.Color = Color.Evaluate(time / Duration);
    }
}
