using System.Runtime.CompilerServices;

namespace Thornmaw.Lockstep;

/// <summary>
/// A circle or convex polygon at its place in the world, in raw units. Directions have 30 fractional bits, which leaves
/// room for worlds of a hundred thousand units in 64-bit products.
/// </summary>
[SkipLocalsInit]
internal unsafe struct ConvexShape
{
    public const int MaxCorners = 8;
    public const int UnitBits = 30;

    /// <summary>The centre.</summary>
    public long X, Y;

    /// <summary>Of the circle, or of one around all corners.</summary>
    public long Radius;

    /// <summary>0 for a circle. The corners run counter-clockwise and count from the centre.</summary>
    public int Corners;

    public fixed long CornerX[MaxCorners];
    public fixed long CornerY[MaxCorners];

    /// <summary>The outward direction of the side that starts at the corner.</summary>
    public fixed long NormalX[MaxCorners];
    public fixed long NormalY[MaxCorners];

    /// <summary>How far that side lies from the centre.</summary>
    public fixed long Offset[MaxCorners];

    /// <summary>False when the shape has no extent and so meets nothing.</summary>
    public static bool Place(in Shape shape, FPVector2 position, FP rotation, out ConvexShape placed)
    {
        Unsafe.SkipInit(out placed);
        placed.X = position.X.RawValue;
        placed.Y = position.Y.RawValue;
        placed.Corners = 0;
        placed.Radius = shape.CircleRadius.RawValue;
        switch (shape.Kind)
        {
            case ShapeKind.Circle:
                return placed.Radius > 0;
            case ShapeKind.Box:
                placed.SetBox(shape.BoxExtents.X.RawValue / 2, shape.BoxExtents.Y.RawValue / 2, rotation);
                return placed.Radius > 0;
            case ShapeKind.Polygon when shape.Polygon is { } polygon:
                placed.SetPolygon(polygon.Points, rotation);
                return true;
            default:
                return false;
        }
    }

    public static ConvexShape Circle(long x, long y, long radius)
    {
        Unsafe.SkipInit(out ConvexShape circle);
        circle.X = x;
        circle.Y = y;
        circle.Radius = radius;
        circle.Corners = 0;
        return circle;
    }

    private void SetBox(long halfWidth, long halfDepth, FP rotation)
    {
        var cos = Trigonometry.FineCosine(rotation.RawValue);
        var sin = Trigonometry.FineSine(rotation.RawValue);
        Corners = 4;
        Radius = VectorLength.Of(halfWidth, halfDepth, 0) + 1;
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
    }

    private void SetPolygon(FPVector2[] points, FP rotation)
    {
        var cos = Trigonometry.FineCosine(rotation.RawValue);
        var sin = Trigonometry.FineSine(rotation.RawValue);
        Corners = points.Length;
        Radius = 0;
        for (var i = 0; i < Corners; i++)
        {
            var (x, y) = (points[i].X.RawValue, points[i].Y.RawValue);
            CornerX[i] = (x * cos - y * sin) >> UnitBits;
            CornerY[i] = (x * sin + y * cos) >> UnitBits;
            var distance = VectorLength.Of(x, y, 0) + 1;
            Radius = distance > Radius ? distance : Radius;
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
    }
}
