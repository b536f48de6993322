namespace Thornmaw.Engine;

/// <summary>
/// A named axis or button and the controls that move it. A button has positive controls only; on an axis the negative
/// ones pull the other way.
/// </summary>
public sealed class InputAction(string name, Control[] positive, Control[]? negative = null)
{
    private readonly Control[] _defaultPositive = [.. positive];
    private readonly Control[] _defaultNegative = [.. negative ?? []];

    public string Name { get; } = name;

    /// <summary>What players call it.</summary>
    public string Label { get; init; } = name;

    /// <summary>What players call the other direction of an axis.</summary>
    public string NegativeLabel { get; init; } = "";

    public List<Control> Positive { get; } = [.. positive];

    public List<Control> Negative { get; } = [.. negative ?? []];

    public bool IsAxis => _defaultNegative.Length > 0;

    /// <summary>Gives the action's place <paramref name="old"/> to another control.</summary>
    public void Remap(Control old, Control now)
    {
        foreach (var side in (List<Control>[])[Positive, Negative])
            for (var i = 0; i < side.Count; i++)
                if (side[i] == old)
                    side[i] = now;
    }

    public void Reset()
    {
        Positive.Clear();
        Positive.AddRange(_defaultPositive);
        Negative.Clear();
        Negative.AddRange(_defaultNegative);
    }
}
