using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Pools the sets that remember which events of a tick have been delivered: one for each kind of event.</summary>
internal static class TriggeredSetPool
{
    private static readonly Stack<HashSet<int>[]> Pool = new();

    /// <summary>Fills the pool up to this size before the match begins.</summary>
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
