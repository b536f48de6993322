namespace Thornmaw.Services;

/// <summary>
/// Named values of a room or a player: int, bool, float, text or a list of ints. A reader finds exactly the type that the
/// writer used.
/// </summary>
public sealed class PropertyTable : Dictionary<string, object?>
{
    public PropertyTable() { }

    public PropertyTable(IReadOnlyDictionary<string, object?> values) : base(values) { }

    /// <summary>Takes over the other table's values; a null removes its key.</summary>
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

    /// <summary>
    /// A new table with the changes. If that or the changes themselves would be too large for a client to read, they are refused, and
    /// this table stays as it is.
    /// </summary>
    internal PropertyTable With(PropertyTable changes)
    {
        var merged = new PropertyTable(this);
        merged.Merge(From(changes));
        return From(merged);
    }

    internal static PropertyTable From(IReadOnlyDictionary<string, object?> values)
    {
        if (values.FirstOrDefault(pair => pair.Value is not (null or int or bool or float or string or int[])).Key is { } key)
            throw new FormatException($"The property '{key}' has a type that cannot be shared.");
        return Services.Values.SizeOf(values) <= Limits.PropertiesBytes ? new(values) : throw new FormatException("The properties are too long.");
    }
}
