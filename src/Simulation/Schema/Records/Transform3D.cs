using System.Runtime.InteropServices;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A place above the ground, for what flies.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct Transform3D
{
    /// <summary>The entity is at this position, not at that of its <see cref="Transform2D"/>.</summary>
    public bool use3D;

    /// <summary>Views move smoothly between ticks.</summary>
    public bool lerp;

    public FPVector3 Position;

    /// <summary>Yaw in radians.</summary>
    public FP Rotation;
}
