namespace ZindleTools.API;

/// <summary>
/// Where the arguments of a stored listener come from. Fixed values are read once, so that calling the listener costs nothing
/// for them.
/// </summary>
internal sealed class ListenerArguments(IReadOnlyList<ZindleArgumentCache>? arguments, IReadOnlyList<int>? dynamicMapping)
{
    private readonly bool[] _isFixed = [.. (arguments ?? []).Select(argument => !argument.Dynamic)];
    private readonly object?[] _fixedValues = [.. (arguments ?? []).Select(argument => argument.Dynamic ? null : argument.GetRawArgument())];
    private readonly int[] _sources = [.. dynamicMapping ?? []];

    /// <summary>The value for one position, out of the listener's own or of those that the event brings.</summary>
    public object? Get(object?[] values, int position)
    {
        if (position < _isFixed.Length && _isFixed[position])
            return _fixedValues[position];
        var source = position;
        if (position < _sources.Length)
            source = _sources[position] >= 0 && _sources[position] < values.Length ? _sources[position] : 0;
        return source < values.Length ? values[source] : null;
    }
}
