namespace Thornmaw.Lockstep;

/// <summary>Whether and how two shapes meet. Touching without any overlap isn't meeting.</summary>
internal static unsafe class Geometry
{
    private const int UnitBits = Outline.UnitBits;

    /// <summary>
    /// Whether the shapes overlap, and the shortest way out for the first one: a direction and how far along it.
    /// </summary>
    public static bool Overlap(in ConvexShape a, in ConvexShape b, out long directionX, out long directionY, out long depth)
    {
        (directionX, directionY, depth) = (0, 0, 0);
        var (x, y, reach) = (a.X - b.X, a.Y - b.Y, a.Radius + b.Radius);
        if (x >= reach || x <= -reach || y >= reach || y <= -reach || x * x + y * y >= reach * reach)
            return false;
        if (a.Outline == null)
        {
            return b.Outline == null
                ? Leave(x, y, reach, out directionX, out directionY, out depth)
                : CircleInPolygon(x, y, a.Radius, b.Outline, out directionX, out directionY, out depth);
        }
        if (b.Outline == null)
        {
            var meet = CircleInPolygon(-x, -y, b.Radius, a.Outline, out directionX, out directionY, out depth);
            (directionX, directionY) = (-directionX, -directionY);
            return meet;
        }
        depth = long.MaxValue;
        return NoGap(b.Outline, a.Outline, x, y, 1, ref directionX, ref directionY, ref depth)
            && NoGap(a.Outline, b.Outline, -x, -y, -1, ref directionX, ref directionY, ref depth);
    }

    /// <summary>The point of the shape nearest to (x, y): the point itself when it lies inside.</summary>
    public static void Nearest(in ConvexShape shape, ref long x, ref long y)
    {
        var (localX, localY) = (x - shape.X, y - shape.Y);
        if (shape.Outline == null)
        {
            var distance = VectorLength.Of(localX, localY, 0);
            if (distance <= shape.Radius)
                return;
            x = shape.X + localX * shape.Radius / distance;
            y = shape.Y + localY * shape.Radius / distance;
            return;
        }
        var outline = shape.Outline;
        var side = FarthestSide(outline, localX, localY, out var gap);
        if (gap <= 0)
            return;
        var corner = NearestCorner(outline, side, localX, localY);
        if (corner >= 0)
            (x, y) = (shape.X + outline->CornerX[corner], shape.Y + outline->CornerY[corner]);
        else
            (x, y) = (x - (gap * outline->NormalX[side] >> UnitBits), y - (gap * outline->NormalY[side] >> UnitBits));
    }

    /// <summary>Where a cast enters the shape. A cast that starts inside doesn't.</summary>
    public static bool Cast(in ConvexShape shape, in CastLine line, out long distance)
    {
        distance = 0;
        var (x, y) = (shape.X - line.X, shape.Y - line.Y);
        var along = (x * line.DirectionX + y * line.DirectionY) >> UnitBits;
        var across = (line.DirectionX * y - line.DirectionY * x) >> UnitBits;
        var radius = shape.Radius;
        if (across > radius || across < -radius || along < -radius || along > line.Length + radius)
            return false;
        if (shape.Outline == null)
        {
            if (x * x + y * y <= radius * radius)
                return false;
            distance = along - (long)Wide.SquareRoot((ulong)(radius * radius - across * across));
            return distance >= 0 && distance <= line.Length;
        }

        var outline = shape.Outline;
        var enter = long.MinValue;
        var leave = line.Length;
        for (var i = 0; i < outline->Corners; i++)
        {
            var slope = (outline->NormalX[i] * line.DirectionX + outline->NormalY[i] * line.DirectionY) >> UnitBits;
            var gap = -((outline->NormalX[i] * x + outline->NormalY[i] * y) >> UnitBits) - outline->Offset[i];
            if (slope == 0)
            {
                if (gap > 0)
                    return false;
                continue;
            }
            var crossing = (-gap << UnitBits) / slope;
            if (slope < 0)
                enter = crossing > enter ? crossing : enter;
            else
                leave = crossing < leave ? crossing : leave;
            if (enter > leave)
                return false;
        }
        distance = enter;
        return enter > 0;
    }

    private static bool Leave(long x, long y, long reach, out long directionX, out long directionY, out long depth)
    {
        var distance = (long)Wide.SquareRoot((ulong)(x * x + y * y));
        depth = reach - distance;
        if (distance == 0)
        {
            // The centres coincide: any direction will do, as long as every machine takes the same one.
            (directionX, directionY) = (1L << UnitBits, 0);
            return true;
        }
        (directionX, directionY) = ((x << UnitBits) / distance, (y << UnitBits) / distance);
        return depth > 0;
    }

    private static bool CircleInPolygon(
        long x, long y, long radius, Outline* polygon, out long directionX, out long directionY, out long depth)
    {
        var side = FarthestSide(polygon, x, y, out var gap);
        (directionX, directionY) = (polygon->NormalX[side], polygon->NormalY[side]);
        depth = radius - gap;
        if (depth <= 0)
            return false;
        var corner = gap <= 0 ? -1 : NearestCorner(polygon, side, x, y);
        if (corner < 0)
            return true;
        var (cornerX, cornerY) = (x - polygon->CornerX[corner], y - polygon->CornerY[corner]);
        return cornerX * cornerX + cornerY * cornerY < radius * radius
            && Leave(cornerX, cornerY, radius, out directionX, out directionY, out depth);
    }

    /// <summary>The side that the point lies farthest outside of; for a point inside, the side nearest to it.</summary>
    private static int FarthestSide(Outline* polygon, long x, long y, out long gap)
    {
        var side = 0;
        gap = long.MinValue;
        for (var i = 0; i < polygon->Corners; i++)
        {
            var distance = ((polygon->NormalX[i] * x + polygon->NormalY[i] * y) >> UnitBits) - polygon->Offset[i];
            if (distance <= gap)
                continue;
            gap = distance;
            side = i;
        }
        return side;
    }

    /// <summary>The corner of the side that the point lies beyond; -1 when it lies before the side itself.</summary>
    private static int NearestCorner(Outline* polygon, int side, long x, long y)
    {
        var next = side + 1 == polygon->Corners ? 0 : side + 1;
        var (alongX, alongY) = (-polygon->NormalY[side], polygon->NormalX[side]);
        if ((x - polygon->CornerX[side]) * alongX + (y - polygon->CornerY[side]) * alongY < 0)
            return side;
        return (x - polygon->CornerX[next]) * alongX + (y - polygon->CornerY[next]) * alongY > 0 ? next : -1;
    }

    /// <summary>False when a side of one polygon has all of the other outside it. Otherwise notes the least overlap.</summary>
    private static bool NoGap(
        Outline* sides, Outline* corners, long x, long y, int sign,
        ref long directionX, ref long directionY, ref long depth)
    {
        for (var i = 0; i < sides->Corners; i++)
        {
            var nearest = long.MaxValue;
            for (var j = 0; j < corners->Corners; j++)
            {
                var distance = (sides->NormalX[i] * (corners->CornerX[j] + x) + sides->NormalY[i] * (corners->CornerY[j] + y))
                    >> UnitBits;
                nearest = distance < nearest ? distance : nearest;
            }
            var overlap = sides->Offset[i] - nearest;
            if (overlap <= 0)
                return false;
            if (overlap >= depth)
                continue;
            depth = overlap;
            (directionX, directionY) = (sides->NormalX[i] * sign, sides->NormalY[i] * sign);
        }
        return true;
    }
}

/// <summary>A straight line from a point, prepared for many tests.</summary>
internal readonly struct CastLine
{
    public readonly long X, Y, DirectionX, DirectionY, Length;

    public CastLine(FPVector2 start, FPVector2 end)
    {
        (X, Y) = (start.X.RawValue, start.Y.RawValue);
        var (x, y) = (end.X.RawValue - X, end.Y.RawValue - Y);
        Length = VectorLength.Of(x, y, 0);
        VectorLength.Normalize(ref x, ref y, Outline.UnitBits);
        (DirectionX, DirectionY) = (x, y);
    }

    public FPVector2 PointAt(long distance) => new(
        FP.FromRaw(X + (DirectionX * distance >> Outline.UnitBits)),
        FP.FromRaw(Y + (DirectionY * distance >> Outline.UnitBits)));
}
