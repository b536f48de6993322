using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;

namespace Thornmaw.Lockstep;

/// <summary>
/// Which triggers touch what, inside a frame: a contact is reported when it begins, and only a copied frame knows
/// whether it has begun before.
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
        // What is left over from a fuller tick would show in the checksum.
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

/// <summary>Hears of what triggers begin to touch. Handlers run inside the physics step and may change the frame.</summary>
public interface IContactListener<in TEntity>
{
    void OnTriggerDynamic(TEntity entityA, TEntity entityB);
    void OnTriggerStatic(TEntity entity, StaticCollider collider);
}
