namespace Thornmaw.Utilities;

/// <summary>
/// Callbacks in the order of adding, none of them twice. Every change replaces the array, so a loop over <see cref="All"/> keeps
/// calling the ones that were there when it began.
/// </summary>
public struct Listeners<T> where T : Delegate
{
    private T[]? _all;

    public readonly ReadOnlySpan<T> All => _all;

    public void Add(T? listener)
    {
        if (listener is null || IndexOf(listener) >= 0)
            return;
        _all = [.. All, listener];
    }

    public void Remove(T? listener)
    {
        if (listener is null)
            return;
        var index = IndexOf(listener);
        if (index >= 0)
            _all = [.. All[..index], .. All[(index + 1)..]];
    }

    public void Clear() => _all = null;

    /// <summary>Empties the list and returns what was in it.</summary>
    public ReadOnlySpan<T> Take()
    {
        var taken = All;
        _all = null;
        return taken;
    }

    /// <summary>Puts back what was taken, in front of what came in since.</summary>
    public void PutBack(ReadOnlySpan<T> taken)
    {
        var since = All;
        _all = taken.ToArray();
        foreach (var listener in since)
            Add(listener);
    }

    private readonly int IndexOf(T listener) => _all is null ? -1 : Array.IndexOf(_all, listener);
}
