using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Steps and angles between the ground plane, where the match is played, and the space that flies above it.</summary>
public static class FPExtensions
{
    public static FPVector2 To2D(this FPVector3 v) => new(v.X, v.Z);

    public static FPVector3 To3D(this FPVector2 v, FP y) => new(v.X, y, v.Y);
}
