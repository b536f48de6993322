namespace Thornmaw.Lockstep;

public sealed unsafe partial class PhysicsScene<TEntity>
{
    private const int StaticPair = 0x8000;

    // Working memory of the step, filled anew each time.
    private readonly int[] _enabled = new int[Capacity];
    private readonly int[] _triggers = new int[Capacity];
    private readonly ConvexShape[] _placed = new ConvexShape[Capacity];
    private readonly int[] _meets = new int[Capacity];
    private readonly uint[] _touching = new uint[PhysicsContacts.Capacity];
    private readonly int[] _near = new int[map.Count];

    /// <summary>
    /// Moves the dynamic bodies by their velocity, keeps solid ones apart, then reports what triggers begin to touch,
    /// slot by slot. A body that a handler switches off is reported no further.
    /// </summary>
    public void Step(FP deltaTime, IContactListener<TEntity> listener)
    {
        var substeps = FPMath.Max(settings->Substeps, 1);
        var count = Gather();
        for (var i = 0; i < substeps; i++)
        {
            Move(count, deltaTime / substeps);
            for (var j = 0; j < settings->SolverIterations; j++)
            {
                if (!Separate(count))
                    break;
            }
            KeepOutOfWalls(count);
        }
        for (var i = 0; i < count; i++)
        {
            var slot = _enabled[i];
            if (_bodies[slot]->IsDynamic)
                _transforms[slot]->Position = new(FP.FromRaw(_placed[slot].X), FP.FromRaw(_placed[slot].Y));
        }
        Report(FindContacts(count), listener);
    }

    private int Gather()
    {
        var count = 0;
        foreach (var slot in _slots)
        {
            var body = _bodies[slot];
            var transform = _transforms[slot];
            if (!body->Enabled || !ConvexShape.Place(body->Shape, transform->Position, transform->Rotation, out _placed[slot]))
                continue;
            _meets[slot] = settings->Layers[body->Layer];
            _enabled[count++] = slot;
        }
        return count;
    }

    private void Move(int count, FP deltaTime)
    {
        for (var i = 0; i < count; i++)
        {
            var slot = _enabled[i];
            var body = _bodies[slot];
            if (!body->IsDynamic)
                continue;
            body->Velocity += settings->Gravity * deltaTime;
            var way = body->Velocity * deltaTime;
            if (way == FPVector2.Zero)
                continue;
            // Whoever moves farther than its own radius at once could jump through a wall, so it goes in shorter strides.
            ref var shape = ref _placed[slot];
            var strides = body->IsTrigger ? 1 : (int)(way.Magnitude.RawValue / shape.Radius) + 1;
            for (var stride = 1; stride <= strides; stride++)
            {
                shape.X += way.X.RawValue / strides;
                shape.Y += way.Y.RawValue / strides;
                if (stride < strides && PushOutOfWalls(slot))
                    break;
            }
        }
    }

    /// <summary>Pushes every two solid bodies apart that overlap, the lighter one farther. False when none did.</summary>
    private bool Separate(int count)
    {
        var any = false;
        for (var i = 0; i < count; i++)
        {
            var a = _enabled[i];
            if (_bodies[a]->IsTrigger)
                continue;
            ref var shapeA = ref _placed[a];
            for (var j = i + 1; j < count; j++)
            {
                var b = _enabled[j];
                ref var shapeB = ref _placed[b];
                var reach = shapeA.Radius + shapeB.Radius;
                if ((ulong)(shapeA.X - shapeB.X + reach) > (ulong)reach * 2 || (ulong)(shapeA.Y - shapeB.Y + reach) > (ulong)reach * 2)
                    continue;
                var bodyA = _bodies[a];
                var bodyB = _bodies[b];
                if (bodyB->IsTrigger || (_meets[a] >> bodyB->Layer & 1) == 0)
                    continue;
                var weight = bodyA->InverseMass + bodyB->InverseMass;
                if (weight == 0 || !Geometry.Overlap(shapeA, shapeB, out var x, out var y, out var depth))
                    continue;
                any = true;
                var share = (FP.FromRaw(depth) * bodyA->InverseMass / weight).RawValue;
                Push(ref shapeA, x, y, share);
                Push(ref shapeB, -x, -y, depth - share);
                if (bodyB->InverseMass == 0)
                    StopInto(bodyA, x, y);
                else if (bodyA->InverseMass == 0)
                    StopInto(bodyB, -x, -y);
            }
        }
        return any;
    }

    private void KeepOutOfWalls(int count)
    {
        for (var i = 0; i < count; i++)
        {
            var body = _bodies[_enabled[i]];
            // The second push is for corners, where the way out of one wall leads into the next.
            if (body->IsDynamic && !body->IsTrigger && PushOutOfWalls(_enabled[i]))
                PushOutOfWalls(_enabled[i]);
        }
    }

    private bool PushOutOfWalls(int slot)
    {
        ref var shape = ref _placed[slot];
        var count = FindNear(shape, _meets[slot]);
        var any = false;
        for (var i = 0; i < count; i++)
        {
            if (!Geometry.Overlap(shape, map.Shape(_near[i]), out var x, out var y, out var depth))
                continue;
            any = true;
            Push(ref shape, x, y, depth);
            StopInto(_bodies[slot], x, y);
        }
        return any;
    }

    private static void Push(ref ConvexShape shape, long x, long y, long distance)
    {
        // One unit more than the rounded way, or the same overlap would be found again.
        shape.X += Rounded(x * distance);
        shape.Y += Rounded(y * distance);

        static long Rounded(long way) =>
            way == 0 ? 0 : (way >> ConvexShape.UnitBits) + (way > 0 ? 1 : 0);
    }

    /// <summary>Takes away the part of the velocity that runs against an obstacle, so that a body slides along it.</summary>
    private static void StopInto(DynamicBody* body, long x, long y)
    {
        var velocity = body->Velocity;
        var speed = (velocity.X.RawValue * x + velocity.Y.RawValue * y) >> ConvexShape.UnitBits;
        if (speed >= 0)
            return;
        body->Velocity = new(
            FP.FromRaw(velocity.X.RawValue - (speed * x >> ConvexShape.UnitBits)),
            FP.FromRaw(velocity.Y.RawValue - (speed * y >> ConvexShape.UnitBits)));
    }

    /// <summary>All pairs of a trigger and what it touches, in ascending order.</summary>
    private int FindContacts(int count)
    {
        var triggers = 0;
        for (var i = 0; i < count; i++)
        {
            if (_bodies[_enabled[i]]->IsTrigger)
                _triggers[triggers++] = _enabled[i];
        }
        var found = 0;
        var firstTrigger = 0;
        for (var i = 0; i < count; i++)
        {
            var a = _enabled[i];
            var isTrigger = firstTrigger < triggers && _triggers[firstTrigger] == a;
            if (isTrigger)
                firstTrigger++;
            // A trigger meets everybody after it; the others only the triggers after them.
            found = isTrigger
                ? FindContacts(a, _enabled.AsSpan((i + 1)..count), found)
                : FindContacts(a, _triggers.AsSpan(firstTrigger..triggers), found);
            if (isTrigger && settings->RaiseCollisionEventsForStatics)
                found = FindStaticContacts(a, found);
        }
        return found;
    }

    private int FindContacts(int a, ReadOnlySpan<int> others, int found)
    {
        ref var shape = ref _placed[a];
        foreach (var b in others)
        {
            if ((_meets[a] >> _bodies[b]->Layer & 1) != 0 && found < PhysicsContacts.Capacity
                && Geometry.Overlap(shape, _placed[b], out _, out _, out _))
                _touching[found++] = (uint)(a << 16 | b);
        }
        return found;
    }

    private int FindStaticContacts(int a, int found)
    {
        var first = found;
        var count = FindNear(_placed[a], _meets[a]);
        for (var i = 0; i < count && found < PhysicsContacts.Capacity; i++)
        {
            if (Geometry.Overlap(_placed[a], map.Shape(_near[i]), out _, out _, out _))
                _touching[found++] = (uint)(a << 16 | StaticPair | _near[i]);
        }
        _touching.AsSpan(first..found).Sort();
        return found;
    }

    /// <summary>Both lists are sorted, so one walk along them finds the pairs that weren't there before.</summary>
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
        foreach (var slot in _slots)
            _bodies[slot]->ClearFresh();

        foreach (var pair in begins[..begun])
        {
            var (a, b) = ((int)(pair >> 16), (int)(pair & 0xFFFF));
            if (!_bodies[a]->Enabled)
                continue;
            if ((b & StaticPair) != 0)
                listener.OnTriggerStatic(_entities[a], map[b & ~StaticPair]);
            else if (_bodies[b]->Enabled)
                listener.OnTriggerDynamic(_entities[a], _entities[b]);
        }
    }

    private bool IsFresh(uint pair)
    {
        var b = (int)(pair & 0xFFFF);
        return _bodies[pair >> 16]->IsFresh || (b & StaticPair) == 0 && _bodies[b]->IsFresh;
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
