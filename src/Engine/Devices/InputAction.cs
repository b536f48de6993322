namespace Thornmaw.Engine;

/// <summary>
/// A named axis or button and the controls that move it. A button has positive controls only; on an axis the negative
/// ones pull the other way.
/// </summary>
public sealed class InputAction(string name, Control[] positive, Control[]? negative = null)
{
    /// <summary>The group of the actions for menus. All others belong to a match, and may use the same controls.</summary>
    public const string MenuGroup = "Menus";

    private readonly Control[] _defaultPositive = [.. positive];
    private readonly Control[] _defaultNegative = [.. negative ?? []];

    public string Name { get; } = name;

    /// <summary>What players call it.</summary>
    public string Label { get; init; } = name;

    /// <summary>The heading under which players look for it.</summary>
    public string Group { get; init; } = MenuGroup;

    /// <summary>What players call the other direction of an axis.</summary>
    public string NegativeLabel { get; init; } = "";

    public List<Control> Positive { get; } = [.. positive];

    public List<Control> Negative { get; } = [.. negative ?? []];

    public bool IsAxis => _defaultNegative.Length > 0;

    /// <summary>Replaces the control <paramref name="old"/> with another one.</summary>
    public void Remap(Control old, Control now)
    {
        foreach (var side in (List<Control>[])[Positive, Negative])
            for (var i = 0; i < side.Count; i++)
                if (side[i] == old)
                    side[i] = now;
    }

    /// <summary>Whether one press triggers both. Actions that share a control by default are never active together.</summary>
    public bool IsHeardWith(InputAction other) => (Group == MenuGroup) == (other.Group == MenuGroup)
        && !_defaultPositive.Concat(_defaultNegative).Intersect(other._defaultPositive.Concat(other._defaultNegative)).Any();

    public void Reset()
    {
        Positive.Clear();
        Positive.AddRange(_defaultPositive);
        Negative.Clear();
        Negative.AddRange(_defaultNegative);
    }
}
