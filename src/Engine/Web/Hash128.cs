using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Thornmaw.Engine;

/// <summary>Tells versions of a bundle apart. The same text has the same hash on every machine and in every run.</summary>
public readonly record struct Hash128(UInt128 Value)
{
    // MD5 is enough to tell texts apart; nothing here relies on it for security.
    public static Hash128 Of(string text) => Parse(Convert.ToHexString(MD5.HashData(Encoding.UTF8.GetBytes(text))));

    public static Hash128 Parse(string text) =>
        UInt128.TryParse(text, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var value)
            ? new(value)
            : throw new FormatException($"'{text}' is no hash of 32 hexadecimal digits");

    public override string ToString() => Value.ToString("x32", CultureInfo.InvariantCulture);
}
