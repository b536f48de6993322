using System.Runtime.CompilerServices;

namespace Thornmaw.Lockstep;

/// <summary>
/// The bodies of one frame and the map around them. It keeps no state of its own that a tick could change: bodies,
/// settings and contacts lie in the frame's memory, so queries also answer for a frame that was just copied, and
/// between ticks.
/// </summary>
/// <typeparam name="TEntity">How the game refers to the owner of a body.</typeparam>
[SkipLocalsInit]
public sealed unsafe partial class PhysicsScene<TEntity>(StaticGrid map, PhysicsSettings* settings, PhysicsContacts* contacts)
    where TEntity : unmanaged
{
    /// <summary>How many slots for bodies there are.</summary>
    public const int Capacity = BodySet.Capacity;

    private readonly TEntity[] _entities = new TEntity[Capacity];
    private readonly Transform2D*[] _transforms = new Transform2D*[Capacity];
    private readonly DynamicBody*[] _bodies = new DynamicBody*[Capacity];
    private BodySet _slots;

    private readonly Stack<HitList<TEntity>> _pool = new();

    /// <summary>For each static collider the last query that looked at it, since it may lie in several cells.</summary>
    private readonly long[] _seen = new long[map.Count];
    private long _query;

    public StaticGrid Map => map;

    /// <summary>Makes the body of a new entity known. Its record may be filled in later.</summary>
    public void Add(int slot, TEntity entity, Transform2D* transform, DynamicBody* body)
    {
        _entities[slot] = entity;
        _transforms[slot] = transform;
        _bodies[slot] = body;
        _slots.Add(slot);
    }

    public void Remove(int slot) => _slots.Remove(slot);

    /// <summary>Forgets all bodies: the frame took over another state and adds those that live in it.</summary>
    public void Clear() => _slots = default;

    /// <summary>Everything between two points. A shape that the start lies in isn't met.</summary>
    public HitList<TEntity> Linecast(FPVector2 start, FPVector2 end, int mask, QueryOptions options = QueryOptions.None)
    {
        var hits = Rent();
        var line = new CastLine(start, end);
        if (line.Length == 0)
            return hits;
        if ((options & QueryOptions.SkipDynamics) == 0)
        {
            foreach (var slot in _slots)
            {
                if (Find(slot, mask, out var shape) && Geometry.Cast(shape, line, out var distance))
                    hits.Add(new(_entities[slot], null, line.PointAt(distance), distance, slot));
            }
        }
        if ((options & QueryOptions.SkipStatics) == 0)
            CastAgainstMap(line, end, mask, hits);
        return hits;
    }

    public HitList<TEntity> OverlapCircle(FPVector2 centre, FP radius, int mask, QueryOptions options = QueryOptions.None) =>
        Overlap(ConvexShape.Circle(centre.X.RawValue, centre.Y.RawValue, radius.RawValue), mask, options);

    public HitList<TEntity> OverlapShape(
        FPVector2 position, FP rotation, Shape shape, int mask, QueryOptions options = QueryOptions.None) =>
        ConvexShape.Place(shape, position, rotation, out var placed) ? Overlap(placed, mask, options) : Rent();

    private HitList<TEntity> Overlap(in ConvexShape area, int mask, QueryOptions options)
    {
        var hits = Rent();
        if ((options & QueryOptions.SkipDynamics) == 0)
        {
            foreach (var slot in _slots)
            {
                if (Find(slot, mask, out var shape) && Geometry.Overlap(area, shape, out _, out _, out _))
                    AddNearest(hits, area, shape, _entities[slot], null, slot);
            }
        }
        if ((options & QueryOptions.SkipStatics) != 0)
            return hits;

        _query++;
        var cells = map.Cells(area.X, area.Y, area.Radius);
        for (var row = cells.Bottom; row <= cells.Top; row++)
        {
            for (var column = cells.Left; column <= cells.Right; column++)
            {
                foreach (var index in map.Cell(column, row))
                {
                    if (IsNew(index, mask) && Geometry.Overlap(area, map.Shape(index), out _, out _, out _))
                        AddNearest(hits, area, map.Shape(index), default, map[index], Capacity + index);
                }
            }
        }
        return hits;
    }

    private void CastAgainstMap(in CastLine line, FPVector2 end, int mask, HitList<TEntity> hits)
    {
        _query++;
        var (endX, endY) = (end.X.RawValue, end.Y.RawValue);
        var half = FPMath.Abs(FP.FromRaw(endY - line.Y)).RawValue / 2 + 1;
        var cells = map.Cells(line.X, (line.Y + endY) / 2, half);
        for (var row = cells.Bottom; row <= cells.Top; row++)
        {
            var (left, right) = map.Columns(line, endX, endY, row);
            for (var column = left; column <= right; column++)
            {
                foreach (var index in map.Cell(column, row))
                {
                    if (IsNew(index, mask) && Geometry.Cast(map.Shape(index), line, out var distance))
                        hits.Add(new(default, map[index], line.PointAt(distance), distance, Capacity + index));
                }
            }
        }
    }

    private static void AddNearest(
        HitList<TEntity> hits, in ConvexShape area, in ConvexShape shape, TEntity entity, StaticCollider? collider, int order)
    {
        var (x, y) = (area.X, area.Y);
        Geometry.Nearest(shape, ref x, ref y);
        hits.Add(new(
            entity, collider, new(FP.FromRaw(x), FP.FromRaw(y)), VectorLength.Of(x - area.X, y - area.Y, 0), order));
    }

    /// <summary>Places the body in the world if it is enabled and on one of the layers.</summary>
    private bool Find(int slot, int mask, out ConvexShape shape)
    {
        var body = _bodies[slot];
        if ((mask >> body->Layer & 1) != 0 && body->Enabled)
            return ConvexShape.Place(body->Shape, _transforms[slot]->Position, _transforms[slot]->Rotation, out shape);
        Unsafe.SkipInit(out shape);
        return false;
    }

    private bool IsNew(int collider, int mask)
    {
        if ((mask >> map.Layer(collider) & 1) == 0 || _seen[collider] == _query)
            return false;
        _seen[collider] = _query;
        return true;
    }

    private HitList<TEntity> Rent() => (_pool.TryPop(out var list) ? list : new(_pool)).Rented();
}
