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
    public const int Capacity = 256;

    private readonly BodyList<TEntity> _bodies = new(Capacity);
    private readonly Stack<HitList<TEntity>> _pool = new();

    /// <summary>For each static collider the last query that looked at it, since it may lie in several cells.</summary>
    private readonly long[] _seen = new long[map.Count];
    private long _query;

    public StaticGrid Map => map;

    /// <summary>Makes the body of a new entity known. Its record may be filled in later.</summary>
    public void Add(int slot, TEntity entity, Transform2D* transform, DynamicBody* body) =>
        _bodies.Add(new(slot, entity, transform, body));

    public void Remove(int slot) => _bodies.Remove(slot);

    /// <summary>Forgets all bodies. A frame that has taken over another state then adds the bodies of that state.</summary>
    public void Clear() => _bodies.Clear();

    /// <summary>Everything between two points. A shape that the start lies in isn't met.</summary>
    public HitList<TEntity> Linecast(FPVector2 start, FPVector2 end, int mask, QueryOptions options = QueryOptions.None)
    {
        var hits = Rent();
        var line = new CastLine(start, end);
        if (line.Length == 0)
            return hits;
        if ((options & QueryOptions.SkipDynamics) == 0)
        {
            Outline room;
            var bounds = new Bounds(start, end);
            foreach (ref readonly var entry in _bodies.All)
            {
                if (IsCandidate(entry, mask, bounds) && Place(entry, &room, out var shape)
                    && Geometry.Cast(shape, line, out var distance))
                    hits.Add(new(entry.Entity, null, line.PointAt(distance), distance, entry.Slot));
            }
        }
        if ((options & QueryOptions.SkipStatics) == 0)
            CastAgainstMap(line, end, mask, hits);
        return hits;
    }

    public HitList<TEntity> OverlapCircle(FPVector2 centre, FP radius, int mask, QueryOptions options = QueryOptions.None) =>
        Overlap(new(centre.X.RawValue, centre.Y.RawValue, radius.RawValue, null), mask, options);

    public HitList<TEntity> OverlapShape(
        FPVector2 position, FP rotation, Shape shape, int mask, QueryOptions options = QueryOptions.None)
    {
        Outline room;
        return ConvexShape.Place(shape, position, rotation, &room, out var placed) ? Overlap(placed, mask, options) : Rent();
    }

    private HitList<TEntity> Overlap(in ConvexShape area, int mask, QueryOptions options)
    {
        var hits = Rent();
        if ((options & QueryOptions.SkipDynamics) == 0)
        {
            Outline room;
            var bounds = new Bounds(area);
            foreach (ref readonly var entry in _bodies.All)
            {
                if (IsCandidate(entry, mask, bounds) && Place(entry, &room, out var shape)
                    && Geometry.Overlap(area, shape, out _, out _, out _))
                    AddNearest(hits, area, shape, entry.Entity, null, entry.Slot);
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

    /// <summary>Whether the body is enabled, on one of the layers and near. A cheap test that rules out most bodies.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static bool IsCandidate(in BodyList<TEntity>.Entry entry, int mask, in Bounds bounds) =>
        (mask >> entry.Body->Layer & 1) != 0 && entry.Body->Enabled
        && bounds.Reach(entry.Transform->Position, entry.Body->Shape.Reach);

    private static bool Place(in BodyList<TEntity>.Entry entry, Outline* room, out ConvexShape shape) =>
        ConvexShape.Place(entry.Body->Shape, entry.Transform->Position, entry.Transform->Rotation, room, out shape);

    private bool IsNew(int collider, int mask)
    {
        if ((mask >> map.Layer(collider) & 1) == 0 || _seen[collider] == _query)
            return false;
        _seen[collider] = _query;
        return true;
    }

    private HitList<TEntity> Rent() => (_pool.TryPop(out var list) ? list : new(_pool)).Rented();

    /// <summary>The axis-aligned bounding box of a query.</summary>
    private readonly struct Bounds
    {
        private readonly long _left, _bottom, _width, _height;

        public Bounds(FPVector2 a, FPVector2 b)
        {
            _left = long.Min(a.X.RawValue, b.X.RawValue);
            _bottom = long.Min(a.Y.RawValue, b.Y.RawValue);
            _width = long.Max(a.X.RawValue, b.X.RawValue) - _left;
            _height = long.Max(a.Y.RawValue, b.Y.RawValue) - _bottom;
        }

        public Bounds(in ConvexShape area) =>
            (_left, _bottom, _width, _height) = (area.X - area.Radius, area.Y - area.Radius, area.Radius * 2, area.Radius * 2);

        public bool Reach(FPVector2 position, FP reach)
        {
            var r = reach.RawValue;
            return (ulong)(position.X.RawValue - _left + r) <= (ulong)(_width + r * 2)
                && (ulong)(position.Y.RawValue - _bottom + r) <= (ulong)(_height + r * 2);
        }
    }
}
