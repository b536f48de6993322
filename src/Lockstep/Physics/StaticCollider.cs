namespace Thornmaw.Lockstep;

/// <summary>A part of the map that never moves: a wall, or an area that only queries look for.</summary>
public sealed class StaticCollider
{
    public string Name { get; set; } = "";
    public int Layer { get; set; }
    public ShapeConfig Shape { get; set; } = new();
    public FPVector2 Position { get; set; }

    /// <summary>In radians, counter-clockwise.</summary>
    public FP Rotation { get; set; }
}
