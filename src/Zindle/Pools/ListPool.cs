namespace Thornmaw.Utilities;

/// <summary>Lends lists for a moment, so that searches leave no garbage. Nested borrowers each get a list of their own.</summary>
public static class ListPool<T>
{
    private static readonly List<Entry> listPool = [];

    public static List<T> GetList(int capacity = 10)
    {
        foreach (var entry in listPool)
        {
            if (entry.InUse)
                continue;
            entry.InUse = true;
            entry.List.EnsureCapacity(capacity);
            return entry.List;
        }
        var created = new Entry(new List<T>(capacity)) { InUse = true };
        listPool.Add(created);
        return created.List;
    }

    /// <summary>Empties the list and keeps it for the next borrower, also one that was made elsewhere.</summary>
    public static void RecycleList(List<T>? poolInstance)
    {
        if (poolInstance is null)
            return;
        poolInstance.Clear();
        foreach (var entry in listPool)
        {
            if (entry.List != poolInstance)
                continue;
            entry.InUse = false;
            return;
        }
        listPool.Add(new(poolInstance));
    }

    public static void UsingList(Action<List<T>> usingList)
    {
        ArgumentNullException.ThrowIfNull(usingList);
        var list = GetList();
        try
        {
            usingList(list);
        }
        finally
        {
            RecycleList(list);
        }
    }

    private sealed class Entry(List<T> list)
    {
        public readonly List<T> List = list;
        public bool InUse;
    }
}
