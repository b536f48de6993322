using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Lets the texture of a surface drift.</summary>
public sealed class WaterFlow : Behaviour
{
    /// <summary>The one on the same object when not set.</summary>
    public Renderer? _renderer;

    /// <summary>Widths of the texture a second.</summary>
    public float _speed;

    public Vector2 _axis = Vector2.UnitX;
    public bool _running = true;

    private Material? _material;
    private Vector2 _offset;

    protected override void OnCreated() => _material = (_renderer ?? GetComponent<Renderer>())?.Material;

    protected override void OnLateFrame()
    {
        if (_running && _material != null)
            _material.TextureOffset = _offset += _axis * (Clock.FrameTime * _speed);
    }
}
