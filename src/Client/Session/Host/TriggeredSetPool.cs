using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// Sets that remember, for one tick, which events have been delivered: one set of hashes for each kind of event.
/// </summary>
internal static class TriggeredSetPool
{
    private static readonly Stack<HashSet<int>[]> Pool = new();

    /// <summary>Makes sure that so many are there before the match begins.</summary>
    public static void Init(int size)
    {
        while (Pool.Count < size)
            Pool.Push(Create());
    }

    public static HashSet<int>[] Alloc() => Pool.TryPop(out var sets) ? sets : Create();

    public static void Free(HashSet<int>[]? sets)
    {
        if (sets == null)
            return;
        foreach (var set in sets)
            set.Clear();
        Pool.Push(sets);
    }

    private static HashSet<int>[] Create() => [.. Enumerable.Range(0, FrameEvents.IdCount).Select(_ => new HashSet<int>())];
}
