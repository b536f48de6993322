using System.Globalization;

namespace ZindleTools.Collections;

internal static class Widening
{
    /// <summary>
    /// The double with the same decimal digits. A plain conversion makes 2.2999999523 of 2.3, which shows as 2.2 when digits are
    /// cut off.
    /// </summary>
    public static double Widen(this float value)
    {
        Span<char> text = stackalloc char[32];
        value.TryFormat(text, out var length, "R", CultureInfo.InvariantCulture);
        return double.Parse(text[..length], CultureInfo.InvariantCulture);
    }
}
