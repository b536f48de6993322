using System.Globalization;

namespace ZindleTools.Collections;

/// <summary>
/// The decimal digits of a number's magnitude. They are rounded once, to as many as the number really holds, so that 2.3 doesn't
/// become 2.2999999999999998 before digits are cut off.
/// </summary>
internal ref struct DecimalDigits
{
    private readonly ReadOnlySpan<char> _digits;

    /// <summary>Reads a finite number. The digits are kept in <paramref name="storage"/>.</summary>
    public DecimalDigits(double value, Span<char> storage, bool roundTrip = false)
    {
        // From 10^15 on, whole numbers need more than the fifteen digits that are always exact.
        var format = roundTrip ? "R" : Math.Abs(value) < 1e15 ? "E14" : "E16";
        Math.Abs(value).TryFormat(storage, out var length, format, CultureInfo.InvariantCulture);
        var text = storage[..length];

        var mark = text.IndexOf('E');
        var exponent = mark < 0 ? 0 : int.Parse(text[(mark + 1)..], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture);
        if (mark >= 0)
            text = text[..mark];
        var point = text.IndexOf('.');
        Exponent = exponent + (point < 0 ? text.Length : point) - 1;
        if (point >= 0)
        {
            text[(point + 1)..].CopyTo(text[point..]);
            text = text[..^1];
        }
        while (text.Length > 1 && text[0] == '0')
        {
            text = text[1..];
            Exponent--;
        }
        _digits = text.TrimEnd('0');
        if (_digits.IsEmpty)
            Exponent = 0;
    }

    /// <summary>Enough characters for any number.</summary>
    public const int StorageSize = 32;

    /// <summary>Decimal position of the first digit: 0 for units, -1 for tenths. 0 for zero.</summary>
    public int Exponent { get; }

    /// <summary>Position of the last digit that is not zero.</summary>
    public readonly int LastPosition => Exponent - _digits.Length + 1;

    public readonly char this[int position]
    {
        get
        {
            var index = Exponent - position;
            return index >= 0 && index < _digits.Length ? _digits[index] : '0';
        }
    }
}
