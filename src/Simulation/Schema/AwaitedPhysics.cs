using System.Runtime.InteropServices;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

// Stand in until the Lockstep room brings its physics; then this file goes.

/// <summary>A moving body.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct DynamicBody
{
    public int Layer;
    public FPVector2 Velocity;
    public bool Enabled;
    public bool IsTrigger;

    public void InitDynamic(ShapeConfig? shape, FP mass) => Enabled = shape != null && mass > 0;
    public void InitKinematic(ShapeConfig? shape) => Enabled = shape != null;
}

/// <summary>The outline of a body as content describes it.</summary>
public sealed class ShapeConfig
{
    public ShapeKind Kind { get; set; }
    public FP CircleRadius { get; set; }
    public FPVector2 BoxExtents { get; set; }
}

/// <summary>The kinds of outlines.</summary>
public enum ShapeKind
{
    None = 0,
    Circle = 1,
    Polygon = 2,
    Box = 3,
}
