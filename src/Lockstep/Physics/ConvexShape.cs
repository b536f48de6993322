using System.Runtime.CompilerServices;

namespace Thornmaw.Lockstep;

/// <summary>
/// A circle or convex polygon at its place in the world, in raw units. Directions have 30 fractional bits, which leaves
/// room for worlds of a hundred thousand units in 64-bit products.
/// </summary>
internal unsafe struct ConvexShape(long x, long y, long radius, Outline* outline)
{
    /// <summary>The centre.</summary>
    public long X = x, Y = y;

    /// <summary>The circle's radius, or that of a circle around all corners of the polygon.</summary>
    public long Radius = radius;

    /// <summary>Null for a circle.</summary>
    public readonly Outline* Outline = outline;

    /// <summary>Places a shape in the world. False when it has no extent, and so can't meet anything.</summary>
    /// <param name="room">Memory for the corners, to be kept as long as the result.</param>
    public static bool Place(in Shape shape, FPVector2 position, FP rotation, Outline* room, out ConvexShape placed)
    {
        var radius = shape.Kind switch
        {
            ShapeKind.Circle => shape.CircleRadius.RawValue,
            ShapeKind.Box => room->SetBox(shape.BoxExtents.X.RawValue / 2, shape.BoxExtents.Y.RawValue / 2, rotation),
            ShapeKind.Polygon when shape.Polygon is { } polygon => room->SetPolygon(polygon.Points, rotation),
            _ => 0,
        };
        placed = new(position.X.RawValue, position.Y.RawValue, radius, shape.Kind == ShapeKind.Circle ? null : room);
        return radius > 0;
    }
}

/// <summary>The corners and sides of a convex polygon, as seen from its centre.</summary>
[SkipLocalsInit]
internal unsafe struct Outline
{
    public const int MaxCorners = 8;
    public const int UnitBits = 30;

    /// <summary>The corners run counter-clockwise.</summary>
    public int Corners;

    public fixed long CornerX[MaxCorners];
    public fixed long CornerY[MaxCorners];

    /// <summary>The outward direction of the side that starts at the corner.</summary>
    public fixed long NormalX[MaxCorners];
    public fixed long NormalY[MaxCorners];

    /// <summary>How far that side lies from the centre.</summary>
    public fixed long Offset[MaxCorners];

    /// <returns>The radius of a circle around all corners; 0 for a box without extent.</returns>
    public long SetBox(long halfWidth, long halfDepth, FP rotation)
    {
        var cos = Trigonometry.FineCosine(rotation.RawValue);
        var sin = Trigonometry.FineSine(rotation.RawValue);
        Corners = 4;
        var (x, y) = (halfWidth, -halfDepth);
        for (var i = 0; i < 4; i++)
        {
            CornerX[i] = (x * cos - y * sin) >> UnitBits;
            CornerY[i] = (x * sin + y * cos) >> UnitBits;
            // The first side faces along the box's own x axis; each next one is a quarter turn further.
            NormalX[i] = i switch { 0 => cos, 1 => -sin, 2 => -cos, _ => sin };
            NormalY[i] = i switch { 0 => sin, 1 => cos, 2 => -sin, _ => -cos };
            Offset[i] = i % 2 == 0 ? halfWidth : halfDepth;
            (x, y) = i % 2 == 0 ? (x, -y) : (-x, y);
        }
        return halfWidth > 0 && halfDepth > 0 ? VectorLength.Of(halfWidth, halfDepth, 0) + 1 : 0;
    }

    /// <returns>The radius of a circle around all corners.</returns>
    public long SetPolygon(FPVector2[] points, FP rotation)
    {
        var cos = Trigonometry.FineCosine(rotation.RawValue);
        var sin = Trigonometry.FineSine(rotation.RawValue);
        Corners = points.Length;
        var radius = 0L;
        for (var i = 0; i < Corners; i++)
        {
            var (x, y) = (points[i].X.RawValue, points[i].Y.RawValue);
            CornerX[i] = (x * cos - y * sin) >> UnitBits;
            CornerY[i] = (x * sin + y * cos) >> UnitBits;
            var distance = VectorLength.Of(x, y, 0) + 1;
            radius = distance > radius ? distance : radius;
        }
        for (var i = 0; i < Corners; i++)
        {
            var next = i + 1 == Corners ? 0 : i + 1;
            var (x, y) = (CornerY[next] - CornerY[i], CornerX[i] - CornerX[next]);
            VectorLength.Normalize(ref x, ref y, UnitBits);
            NormalX[i] = x;
            NormalY[i] = y;
            Offset[i] = (CornerX[i] * x + CornerY[i] * y) >> UnitBits;
        }
        return radius;
    }
}
