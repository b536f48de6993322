using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Spins a part of a projectile, from the same angle each time that the projectile appears.</summary>
public sealed class SpinningProjectile : Behaviour
{
    public Vector3 SpinAxis = Vector3.UnitX;

    /// <summary>Degrees a second.</summary>
    public float SpinSpeed = 360;

    /// <summary>What spins; the object itself when not set.</summary>
    public Transform? _trans;

    private Vector3 _oldRotation;
    private Vector3 _baseRot;

    protected override void OnCreated()
    {
        _trans ??= Transform;
        _baseRot = _trans.LocalAngles;
    }

    protected override void OnEnabled() => _oldRotation = _baseRot;

    protected override void OnFrame()
    {
        _oldRotation += SpinAxis * SpinSpeed * Clock.FrameTime;
        _trans!.LocalAngles = _oldRotation;
    }
}
