using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A test of a whole number that can be written in a content file. A filter "equals" whatever it accepts.</summary>
[Storable]
public sealed class IntFilter : IEquatable<int>
{
    public Operator m_operator;
    public int m_value;

    public IntFilter() { }

    public IntFilter(Operator comparison, int value) => (m_operator, m_value) = (comparison, value);

    /// <summary>How a number is compared with the filter's value.</summary>
    public enum Operator
    {
        Equals,
        NotEquals,
        LessThan,
        LessThanOrEqual,
        GreaterThan,
        GreaterThanOrEqual,
    }

    public static bool operator ==(IntFilter filter, int number) => filter.Equals(number);
    public static bool operator !=(IntFilter filter, int number) => !filter.Equals(number);
    public static bool operator ==(int number, IntFilter filter) => filter.Equals(number);
    public static bool operator !=(int number, IntFilter filter) => !filter.Equals(number);

    public bool Equals(int number) => m_operator switch
    {
        Operator.Equals => number == m_value,
        Operator.NotEquals => number != m_value,
        Operator.LessThan => number < m_value,
        Operator.LessThanOrEqual => number <= m_value,
        Operator.GreaterThan => number > m_value,
        Operator.GreaterThanOrEqual => number >= m_value,
        _ => throw new ArgumentOutOfRangeException(nameof(m_operator), m_operator, "This is no comparison."),
    };

    public override bool Equals(object? other) => other is int number && Equals(number);

    public override int GetHashCode() => FilterHash.Of(this);
}

/// <summary>Filters can't be dictionary keys, because the values that they accept have different hashes.</summary>
internal static class FilterHash
{
    public static int Of(object filter)
    {
        Log.Error("Accessing a Filter's HashCode, this will never match the target item its filtering for!");
        return System.Runtime.CompilerServices.RuntimeHelpers.GetHashCode(filter);
    }
}
