using System.Runtime.InteropServices;

namespace Thornmaw.Lockstep;

public sealed unsafe partial class PhysicsScene<TEntity>
{
    private const int StaticPair = 0x8000;
    private const long Margin = 1L << FP.FractionalBits;

    // Working memory of the step, filled anew each time. A body's place in it is its rank among the enabled ones.
    private readonly BodyList<TEntity>.Entry[] _enabled = new BodyList<TEntity>.Entry[Capacity];
    private readonly ConvexShape[] _placed = new ConvexShape[Capacity];
    private readonly Outline[] _outlines = GC.AllocateUninitializedArray<Outline>(Capacity, pinned: true);
    private readonly int[] _meets = new int[Capacity];
    private readonly int[] _layers = new int[Capacity];
    private readonly int[] _solids = new int[Capacity];
    private readonly int[] _triggers = new int[Capacity];
    private readonly uint[] _touching = new uint[PhysicsContacts.Capacity];
    private readonly int[] _near = new int[map.Count];
    private (int A, int B)[] _pairs = new (int, int)[512];

    /// <summary>
    /// Moves the dynamic bodies by their velocity, keeps solid ones apart, then reports what triggers begin to touch,
    /// slot by slot. A body that a handler switches off is reported no further.
    /// </summary>
    public void Step(FP deltaTime, IContactListener<TEntity> listener)
    {
        var substeps = FPMath.Max(settings->Substeps, 1);
        Gather(out var count, out var solids, out var triggers);
        for (var i = 0; i < substeps; i++)
        {
            Move(count, deltaTime / substeps);
            var pairs = FindPairs(solids);
            for (var j = 0; j < settings->SolverIterations && Separate(pairs); j++)
            { }
            KeepOutOfWalls(solids);
        }
        for (var i = 0; i < count; i++)
        {
            if (_enabled[i].Body->IsDynamic)
                _enabled[i].Transform->Position = new(FP.FromRaw(_placed[i].X), FP.FromRaw(_placed[i].Y));
        }
        Report(FindContacts(count, triggers), listener);
    }

    private void Gather(out int count, out int solids, out int triggers)
    {
        (count, solids, triggers) = (0, 0, 0);
        foreach (ref readonly var entry in _bodies.All)
        {
            var body = entry.Body;
            var room = (Outline*)Marshal.UnsafeAddrOfPinnedArrayElement(_outlines, count);
            if (!body->Enabled || !Place(entry, room, out _placed[count]))
                continue;
            _enabled[count] = entry;
            _layers[count] = 1 << body->Layer;
            _meets[count] = settings->Layers[body->Layer];
            if (body->IsTrigger)
                _triggers[triggers++] = count;
            else
                _solids[solids++] = count;
            count++;
        }
    }

    private void Move(int count, FP deltaTime)
    {
        for (var i = 0; i < count; i++)
        {
            var body = _enabled[i].Body;
            if (!body->IsDynamic)
                continue;
            body->Velocity += settings->Gravity * deltaTime;
            var way = body->Velocity * deltaTime;
            if (way == FPVector2.Zero)
                continue;
            // A body that moves farther than its own radius in one go could jump through a wall, so it moves in shorter strides.
            ref var shape = ref _placed[i];
            var strides = body->IsTrigger ? 1 : (int)(way.Magnitude.RawValue / shape.Radius) + 1;
            for (var stride = 1; stride <= strides; stride++)
            {
                shape.X += way.X.RawValue / strides;
                shape.Y += way.Y.RawValue / strides;
                if (stride < strides && PushOutOfWalls(i))
                    break;
            }
        }
    }

    /// <summary>
    /// Finds every two solid bodies that may touch: also those that a push from a third one could bring together.
    /// </summary>
    private int FindPairs(int solids)
    {
        var count = 0;
        for (var i = 0; i < solids; i++)
        {
            var a = _solids[i];
            var (x, y, radius, meets) = (_placed[a].X, _placed[a].Y, _placed[a].Radius + Margin, _meets[a]);
            for (var j = i + 1; j < solids; j++)
            {
                var b = _solids[j];
                ref var other = ref _placed[b];
                var reach = radius + other.Radius;
                if ((ulong)(x - other.X + reach) > (ulong)reach * 2 || (ulong)(y - other.Y + reach) > (ulong)reach * 2
                    || (meets & _layers[b]) == 0 || !_enabled[a].Body->IsDynamic && !_enabled[b].Body->IsDynamic)
                    continue;
                if (count == _pairs.Length)
                    Array.Resize(ref _pairs, count * 2);
                _pairs[count++] = (a, b);
            }
        }
        return count;
    }

    /// <summary>Pushes all pairs apart that overlap, the lighter body farther. False when none did.</summary>
    private bool Separate(int pairs)
    {
        var any = false;
        foreach (var (a, b) in _pairs.AsSpan(0, pairs))
        {
            if (!Geometry.Overlap(_placed[a], _placed[b], out var x, out var y, out var depth))
                continue;
            any = true;
            var bodyA = _enabled[a].Body;
            var bodyB = _enabled[b].Body;
            var share = (FP.FromRaw(depth) * bodyA->InverseMass / (bodyA->InverseMass + bodyB->InverseMass)).RawValue;
            Push(ref _placed[a], x, y, share);
            Push(ref _placed[b], -x, -y, depth - share);
            if (!bodyB->IsDynamic)
                StopInto(bodyA, x, y);
            else if (!bodyA->IsDynamic)
                StopInto(bodyB, -x, -y);
        }
        return any;
    }

    private void KeepOutOfWalls(int solids)
    {
        for (var i = 0; i < solids; i++)
        {
            // The second push is for corners, where the way out of one wall leads into the next.
            if (_enabled[_solids[i]].Body->IsDynamic && PushOutOfWalls(_solids[i]))
                PushOutOfWalls(_solids[i]);
        }
    }

    private bool PushOutOfWalls(int rank)
    {
        ref var shape = ref _placed[rank];
        var count = FindNear(shape, _meets[rank]);
        var any = false;
        for (var i = 0; i < count; i++)
        {
            if (!Geometry.Overlap(shape, map.Shape(_near[i]), out var x, out var y, out var depth))
                continue;
            any = true;
            Push(ref shape, x, y, depth);
            StopInto(_enabled[rank].Body, x, y);
        }
        return any;
    }

    private static void Push(ref ConvexShape shape, long x, long y, long distance)
    {
        shape.X += Rounded(x * distance);
        shape.Y += Rounded(y * distance);

        // Rounds away from zero, or the same overlap would be found again.
        static long Rounded(long way) => (way >> Outline.UnitBits) + (way > 0 ? 1 : 0);
    }

    /// <summary>Takes away the part of the velocity that runs against an obstacle, so that a body slides along it.</summary>
    private static void StopInto(DynamicBody* body, long x, long y)
    {
        var velocity = body->Velocity;
        var speed = (velocity.X.RawValue * x + velocity.Y.RawValue * y) >> Outline.UnitBits;
        if (speed >= 0)
            return;
        body->Velocity = new(
            FP.FromRaw(velocity.X.RawValue - (speed * x >> Outline.UnitBits)),
            FP.FromRaw(velocity.Y.RawValue - (speed * y >> Outline.UnitBits)));
    }

    /// <summary>All pairs of a trigger and what it touches, in ascending order of their slots.</summary>
    private int FindContacts(int count, int triggers)
    {
        var found = 0;
        var passed = 0;
        for (var a = 0; a < count; a++)
        {
            var isTrigger = passed < triggers && _triggers[passed] == a;
            if (!isTrigger)
            {
                // A solid body checks only the triggers after it: those before it have found it already.
                for (var i = passed; i < triggers; i++)
                    AddContact(a, _triggers[i], ref found);
                continue;
            }
            passed++;
            for (var b = a + 1; b < count; b++)
                AddContact(a, b, ref found);
            if (settings->RaiseCollisionEventsForStatics)
                AddStaticContacts(a, ref found);
        }
        return found;
    }

    private void AddContact(int a, int b, ref int found)
    {
        if ((_meets[a] & _layers[b]) != 0 && found < PhysicsContacts.Capacity
            && Geometry.Overlap(_placed[a], _placed[b], out _, out _, out _))
            _touching[found++] = (uint)(_enabled[a].Slot << 16 | _enabled[b].Slot);
    }

    private void AddStaticContacts(int a, ref int found)
    {
        var first = found;
        var count = FindNear(_placed[a], _meets[a]);
        for (var i = 0; i < count && found < PhysicsContacts.Capacity; i++)
        {
            if (Geometry.Overlap(_placed[a], map.Shape(_near[i]), out _, out _, out _))
                _touching[found++] = (uint)(_enabled[a].Slot << 16 | StaticPair | _near[i]);
        }
        _touching.AsSpan(first..found).Sort();
    }

    /// <summary>Reports the new contacts. Both lists are sorted, so one walk along them finds those.</summary>
    private void Report(int found, IContactListener<TEntity> listener)
    {
        var known = contacts->Known;
        var begun = 0;
        var next = 0;
        Span<uint> begins = stackalloc uint[PhysicsContacts.Capacity];
        foreach (var pair in _touching.AsSpan(0, found))
        {
            while (next < known.Length && known[next] < pair)
                next++;
            if (next == known.Length || known[next] != pair || IsFresh(pair))
                begins[begun++] = pair;
        }
        contacts->Replace(_touching.AsSpan(0, found));
        foreach (ref readonly var entry in _bodies.All)
            entry.Body->ClearFresh();

        foreach (var pair in begins[..begun])
        {
            if (Find((int)(pair >> 16), out var a) && a.Body->Enabled)
                Report(a, (int)(pair & 0xFFFF), listener);
        }
    }

    private void Report(in BodyList<TEntity>.Entry a, int other, IContactListener<TEntity> listener)
    {
        if ((other & StaticPair) != 0)
            listener.OnTriggerStatic(a.Entity, map[other & ~StaticPair]);
        else if (Find(other, out var b) && b.Body->Enabled)
            listener.OnTriggerDynamic(a.Entity, b.Entity);
    }

    private bool IsFresh(uint pair) =>
        Find((int)(pair >> 16), out var a) && a.Body->IsFresh
        || (pair & StaticPair) == 0 && Find((int)(pair & 0xFFFF), out var b) && b.Body->IsFresh;

    private bool Find(int slot, out BodyList<TEntity>.Entry found)
    {
        foreach (ref readonly var entry in _bodies.All)
        {
            if (entry.Slot != slot)
                continue;
            found = entry;
            return true;
        }
        found = default;
        return false;
    }

    /// <summary>The static colliders in the cells around a shape, each once.</summary>
    private int FindNear(in ConvexShape shape, int mask)
    {
        _query++;
        var count = 0;
        var cells = map.Cells(shape.X, shape.Y, shape.Radius);
        for (var row = cells.Bottom; row <= cells.Top; row++)
        {
            for (var column = cells.Left; column <= cells.Right; column++)
            {
                foreach (var index in map.Cell(column, row))
                {
                    if (IsNew(index, mask))
                        _near[count++] = index;
                }
            }
        }
        return count;
    }
}
