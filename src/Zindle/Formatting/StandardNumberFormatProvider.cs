using System.Globalization;
using ZindleTools.Collections;

namespace Thornmaw;

/// <summary>
/// Writes numbers into a character array that the caller keeps, so that a number can change on screen every frame without
/// garbage. Formats are the letters C D E F G N P R X with a precision of up to two digits; an apostrophe takes the next
/// character as it is. Digits are cut, never rounded: nobody is shown gold that they don't have.
/// </summary>
public static class StandardNumberFormatProvider
{
    private static readonly TextScratch PreStore = new();
    private static char _currencyPrefix;

    /// <summary>True when the array was too short and was replaced. The rest of a longer one is filled with NUL.</summary>
    public static bool ToDistinctCharArray(double value, string? format, ref char[]? charArray)
    {
        PreStore.Clear();
        format ??= "";
        for (var i = 0; i < format.Length;)
        {
            var letter = format[i++];
            if (letter == '\'')
            {
                AddRange(format, i++, 1);
                continue;
            }
            var precision = -1;
            for (var digits = 0; digits < 2 && i < format.Length && TryParseInt(format[i], out var digit); digits++, i++)
                precision = Math.Max(precision, 0) * 10 + digit;
            Write(value, letter, precision);
        }
        return WriteToCharArray(ref charArray);
    }

    public static bool TryParseInt(char digit, out int value)
    {
        value = char.IsAsciiDigit(digit) ? digit - '0' : 0;
        return char.IsAsciiDigit(digit);
    }

    /// <summary>The last decimal digit.</summary>
    public static char ToCharaterLiteral(int value) => (char)('0' + Modulus(value, 10));

    /// <summary>The last hexadecimal digit.</summary>
    public static char ToHexLiteral(int value, bool uppercase) =>
        (uppercase ? "0123456789ABCDEF" : "0123456789abcdef")[Modulus(value, 16)];

    /// <summary>The remainder that has the sign of the modulus.</summary>
    public static int Modulus(int value, int modulus) => modulus == 0 ? value : (value % modulus + modulus) % modulus;

    public static double Modulus(double value, double modulus) =>
        modulus == 0 ? value : value - modulus * Math.Floor(value / modulus);

    public static void AddRange(string text, int start, int count) => PreStore.AddRange(text, start, count);

    public static bool WriteToCharArray(ref char[]? charArray) => PreStore.WriteTo(ref charArray);

    private static void Write(double value, char letter, int precision)
    {
        var kind = char.ToUpperInvariant(letter);
        if (!"CDEFGNPRX".Contains(kind))
        {
            PreStore.Add(letter);
            return;
        }
        if (!double.IsFinite(value))
        {
            PreStore.Add('-');
            return;
        }
        switch (kind)
        {
            case 'D':
                WriteInteger(value, precision);
                break;
            case 'X':
                WriteHexadecimal(value, precision, letter == 'X');
                break;
            case 'E':
                WriteScientific(value, precision, letter, exponentDigits: 3);
                break;
            case 'G':
                WriteGeneral(value, precision, letter == 'G' ? 'E' : 'e');
                break;
            case 'R':
                WriteExactly(value);
                break;
            case 'F':
                WriteFixed(value, precision);
                break;
            case 'N':
                WriteFixed(value, precision, grouped: true);
                break;
            case 'C':
                WriteFixed(value, precision, grouped: true, CurrencyPrefix());
                break;
            case 'P':
                WriteFixed(value * 100, precision);
                PreStore.Add('%');
                break;
        }
    }

    private static void WriteFixed(double value, int precision, bool grouped = false, char prefix = '\0')
    {
        if (value < 0)
            PreStore.Add('-');
        if (prefix != '\0')
            PreStore.Add(prefix);
        var digits = new DecimalDigits(value, stackalloc char[DecimalDigits.StorageSize]);
        WriteDigits(digits, precision < 0 ? 2 : precision, grouped);
    }

    private static void WriteDigits(in DecimalDigits digits, int decimals, bool grouped = false)
    {
        for (var position = Math.Max(digits.Exponent, 0); position >= -decimals; position--)
        {
            if (position == -1)
                PreStore.Add('.');
            PreStore.Add(digits[position]);
            if (grouped && position > 0 && position % 3 == 0)
                PreStore.Add(',');
        }
    }

    private static void WriteExactly(double value)
    {
        if (value < 0)
            PreStore.Add('-');
        var digits = new DecimalDigits(value, stackalloc char[DecimalDigits.StorageSize], roundTrip: true);
        WriteDigits(digits, Math.Max(-digits.LastPosition, 0));
    }

    private static void WriteScientific(double value, int precision, char letter, int exponentDigits)
    {
        if (value < 0)
            PreStore.Add('-');
        var digits = new DecimalDigits(value, stackalloc char[DecimalDigits.StorageSize]);
        var exponent = digits.Exponent;
        PreStore.Add(digits[exponent]);
        if (precision != 0)
            PreStore.Add('.');
        for (var i = 1; i <= (precision < 0 ? 6 : precision); i++)
            PreStore.Add(digits[exponent - i]);
        PreStore.Add(letter);
        PreStore.Add(exponent < 0 ? '-' : '+');
        WritePadded((ulong)Math.Abs(exponent), exponentDigits);
    }

    private static void WriteGeneral(double value, int precision, char exponentLetter)
    {
        var exponent = new DecimalDigits(value, stackalloc char[DecimalDigits.StorageSize]).Exponent;
        if (precision >= 1)
            value = Math.Round(value, precision);
        if (exponent < -4 || exponent >= (precision < 1 ? 15 : precision))
            WriteScientific(value, precision, exponentLetter, exponentDigits: 2);
        else
            WriteFixed(value, precision);
    }

    private static void WriteInteger(double value, int precision)
    {
        var whole = (long)value;
        if (whole < 0)
            PreStore.Add('-');
        WritePadded(whole < 0 ? 0 - (ulong)whole : (ulong)whole, precision);
    }

    private static void WritePadded(ulong value, int minimumDigits)
    {
        Span<char> digits = stackalloc char[20];
        value.TryFormat(digits, out var length, provider: CultureInfo.InvariantCulture);
        for (var i = length; i < minimumDigits; i++)
            PreStore.Add('0');
        PreStore.Add(digits[..length]);
    }

    // A negative number takes as many whole bytes as leave room for its sign.
    private static void WriteHexadecimal(double value, int precision, bool uppercase)
    {
        var whole = (long)value;
        var digits = 1;
        if (whole < 0)
            for (digits = 2; digits < 16 && whole < -1L << digits * 4 - 1; digits += 2)
            { }
        else
            while (digits < 16 && whole >> digits * 4 != 0)
                digits++;
        for (var i = digits; i < precision; i++)
            PreStore.Add('0');
        for (var i = digits - 1; i >= 0; i--)
            PreStore.Add(ToHexLiteral((int)(whole >> i * 4 & 15), uppercase));
    }

    private static char CurrencyPrefix()
    {
        if (_currencyPrefix == '\0')
            _currencyPrefix = CultureInfo.CurrentCulture.NumberFormat.CurrencySymbol.FirstOrDefault();
        return _currencyPrefix;
    }
}
