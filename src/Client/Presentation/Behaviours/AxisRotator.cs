using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>What a rotation is measured against.</summary>
public enum RotationSpace
{
    World = 0,
    Self = 1,
}

/// <summary>Turns its object about an axis, on and on.</summary>
public sealed class AxisRotator : Behaviour
{
    public float rotationDegreesPerSecond = 15;
    public Vector3 axisofRotation = Vector3.UnitY;

    /// <summary>The angle follows from the real time since the start alone, whatever the frame rate.</summary>
    public bool parametric;

    [Stored] private RotationSpace space;
    private Quaternion sumRotation = Quaternion.Identity;

    public RotationSpace Space
    {
        get => space;
        set
        {
            space = value;
            Refresh();
        }
    }

    // Wrapped while it is still a double: after hours a float would move in visible steps.
    private Quaternion ParametricRotation => Rotations.AngleAxis((float)(rotationDegreesPerSecond * Clock.RealSinceStart % 360), axisofRotation);

    protected override void OnEnabled() => Refresh();

    protected override void OnLateFrame()
    {
        sumRotation = parametric
            ? ParametricRotation
            : Quaternion.Normalize(sumRotation * Rotations.AngleAxis(rotationDegreesPerSecond * Clock.SmoothFrameTime, axisofRotation));
        if (space == RotationSpace.Self)
            Transform.LocalRotation = sumRotation;
        else
            Transform.Rotation = sumRotation;
    }

    private void Refresh() => sumRotation = parametric ? ParametricRotation : space == RotationSpace.Self ? Transform.LocalRotation : Transform.Rotation;
}
