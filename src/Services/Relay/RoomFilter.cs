using System.Globalization;
using System.Text.RegularExpressions;

namespace Thornmaw.Services;

/// <summary>Reads "C0 BETWEEN 900 AND 1100": rooms whose property lies between two numbers. Nothing else is understood.</summary>
internal sealed partial record RoomFilter(string? Property, int From, int To)
{
    public static RoomFilter Parse(string? text)
    {
        if (string.IsNullOrWhiteSpace(text))
            return new(null, 0, 0);
        var match = Pattern().Match(text);
        if (!match.Success)
            throw new FormatException($"'{text}' is no filter: write it like C0 BETWEEN 900 AND 1100.");
        return new(match.Groups[1].Value, Number(match.Groups[2]), Number(match.Groups[3]));
    }

    public bool Fits(PropertyTable properties) =>
        Property is null || (properties.GetValueOrDefault(Property) is int value && value >= From && value <= To);

    private static int Number(Group group) => (int)Math.Clamp(long.Parse(group.Value, CultureInfo.InvariantCulture), int.MinValue, int.MaxValue);

    [GeneratedRegex(@"^\s*(C\d)\s+BETWEEN\s+(-?\d{1,12})\s+AND\s+(-?\d{1,12})\s*$", RegexOptions.CultureInvariant)]
    private static partial Regex Pattern();
}
