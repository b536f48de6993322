using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Moves its object in a vertical circle around a target, and turns it along.</summary>
public sealed class SphericalCam : Behaviour
{
    /// <summary>Degrees a second.</summary>
    public float TranslateSpeed;

    public Transform Target = null!;

    protected override void OnLateFrame()
    {
        var turn = Rotations.AngleAxis(Clock.FrameTime * TranslateSpeed, Target.Right);
        Transform.Position = Target.Position + Vector3.Transform(Transform.Position - Target.Position, turn);
        Transform.Rotation = Quaternion.Normalize(turn * Transform.Rotation);
    }
}
