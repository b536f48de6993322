namespace Thornmaw.Services;

/// <summary>
/// Named values of a room or a player: int, bool, float, text or a list of ints. A reader finds exactly the type that the
/// writer used.
/// </summary>
public sealed class PropertyTable : Dictionary<string, object?>
{
    public PropertyTable() { }

    public PropertyTable(IReadOnlyDictionary<string, object?> values) : base(values) { }

    /// <summary>Takes over the other table's values; one of nothing removes its key.</summary>
    public void Merge(IReadOnlyDictionary<string, object?> changes)
    {
        foreach (var (key, value) in changes)
        {
            if (value is null)
                Remove(key);
            else
                this[key] = value;
        }
    }

    internal static PropertyTable From(object? value)
    {
        if (value is null)
            return [];
        if (value is not Dictionary<string, object?> map)
            throw new FormatException("Properties are missing.");
        var size = 0;
        foreach (var (key, item) in map)
        {
            if (item is not (null or int or bool or float or string or int[]))
                throw new FormatException($"The property '{key}' has a type that cannot be shared.");
            size += key.Length + (item switch { string text => text.Length, int[] list => list.Length * 4, _ => 8 });
        }
        return size <= Limits.PropertiesBytes ? new(map) : throw new FormatException("The properties are too long.");
    }
}
