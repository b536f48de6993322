using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;

namespace Thornmaw.Lockstep;

/// <summary>
/// Which triggers touch what. A contact is reported only when it begins, so this is part of the frame: a tick that is
/// simulated again must know the same earlier contacts.
/// </summary>
public struct PhysicsContacts
{
    public const int Capacity = 1024;

    private int _count;
    private Pairs _pairs;

    [UnscopedRef]
    internal ReadOnlySpan<uint> Known => ((ReadOnlySpan<uint>)_pairs)[.._count];

    internal void Replace(ReadOnlySpan<uint> pairs)
    {
        Span<uint> all = _pairs;
        pairs.CopyTo(all);
        // Leftovers of a tick with more contacts would change the frame's checksum.
        if (pairs.Length < _count)
            all[pairs.Length.._count].Clear();
        _count = pairs.Length;
    }

    [InlineArray(Capacity)]
    private struct Pairs
    {
        private uint _pair;
    }
}

/// <summary>Receives the contacts that triggers begin. Handlers run inside the physics step and may change the frame.</summary>
public interface IContactListener<in TEntity>
{
    void OnTriggerDynamic(TEntity entityA, TEntity entityB);
    void OnTriggerStatic(TEntity entity, StaticCollider collider);
}
