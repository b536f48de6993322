using Thornmaw;

namespace ZindleTools.Collections;

/// <summary>
/// Writes dates, time spans and counts of seconds into a character array that the caller keeps, without garbage. Formats
/// are runs of the letters d f F H h M m s t y; text between apostrophes, and whatever means nothing, stays as it is.
/// </summary>
public static class DateTimeFormatProvider
{
    private const int FractionDigits = 7;

    private static readonly TextScratch PreStore = new();

    /// <summary>True when the array was too short and was replaced. The rest of a longer one is filled with NUL.</summary>
    public static bool ToDistinctCharArray(DateTime dateTime, string format, ref char[]? charArray) => Write(
        new()
        {
            Year = dateTime.Year,
            Month = dateTime.Month,
            Days = dateTime.Day,
            Hours = dateTime.Hour,
            Minutes = dateTime.Minute,
            Seconds = dateTime.Second,
            Fraction = dateTime.Millisecond * 10_000,
            IsDate = true,
            HasHalfDays = true,
        },
        format, ref charArray);

    public static bool ToDistinctCharArray(TimeSpan timeSpan, string format, ref char[]? charArray)
    {
        if (timeSpan < TimeSpan.Zero)
            timeSpan = TimeSpan.Zero;
        return Write(
            new()
            {
                Days = timeSpan.Days,
                Hours = timeSpan.Hours,
                Minutes = timeSpan.Minutes,
                Seconds = timeSpan.Seconds,
                Fraction = timeSpan.Milliseconds * 10_000,
            },
            format, ref charArray);
    }

    public static bool ToDistinctCharArray(double seconds, string format, ref char[]? charArray)
    {
        // A decimal takes over the fifteen digits that a double surely holds: 1.05 stays 1.05.
        var exact = (decimal)Math.Clamp(double.IsNaN(seconds) ? 0 : seconds, 0, TimeSpan.MaxValue.TotalSeconds);
        var whole = (long)exact;
        return Write(
            new()
            {
                Days = (int)(whole / 86_400),
                Hours = (int)(whole / 3_600 % 24),
                Minutes = (int)(whole / 60 % 60),
                Seconds = (int)(whole % 60),
                Fraction = (int)((exact - whole) * 10_000_000),
                HasHalfDays = true,
            },
            format, ref charArray);
    }

    private static bool Write(in Parts parts, string format, ref char[]? charArray)
    {
        ArgumentNullException.ThrowIfNull(format);
        PreStore.Clear();
        for (var i = 0; i < format.Length;)
        {
            var letter = format[i];
            if (letter == '\'')
            {
                var end = format.IndexOf('\'', i + 1);
                if (end < 0)
                    end = format.Length;
                PreStore.AddRange(format, i + 1, end - i - 1);
                i = end + 1;
                continue;
            }
            var count = 1;
            while (i + count < format.Length && format[i + count] == letter)
                count++;
            if (!WriteField(parts, letter, count))
                PreStore.AddRange(format, i, count);
            i += count;
        }
        return PreStore.WriteTo(ref charArray);
    }

    private static bool WriteField(in Parts parts, char letter, int count)
    {
        switch (letter)
        {
            case 'd' when parts.IsDate:
                return WriteTwoDigits(parts.Days, count);
            case 'd':
                return WriteTotalDays(parts.Days, count);
            case 'f':
                return WriteFraction(parts.Fraction, count);
            case 'F':
                return WriteFraction(parts.Fraction, count) && DropTrailingZeros(Math.Min(count, FractionDigits));
            case 'H':
                return WriteTwoDigits(parts.Hours, count);
            case 'h' when parts.HasHalfDays:
                return WriteTwoDigits(parts.Hours % 12, count);
            case 'M' when parts.IsDate:
                return WriteTwoDigits(parts.Month, count);
            case 'm':
                return WriteTwoDigits(parts.Minutes, count);
            case 's':
                return WriteTwoDigits(parts.Seconds, Math.Min(count, 2));
            case 't' when parts.HasHalfDays:
                return Write(parts.Hours < 12 ? "AM" : "PM");
            case 'y' when parts.IsDate:
                return WriteYear(parts.Year, count);
            default:
                return false;
        }
    }

    private static bool Write(string text)
    {
        PreStore.Add(text);
        return true;
    }

    private static bool WriteTwoDigits(int value, int count) => count <= 2 && WriteLastDigits(value, value < 10 ? count : 2);

    private static bool WriteYear(int year, int count) =>
        count == 1 ? WriteTwoDigits(year % 100, 1) : WriteLastDigits(year, Math.Min(count, 5));

    private static bool WriteLastDigits(int value, int count)
    {
        for (var power = PowerOfTen(count - 1); power > 0; power /= 10)
            WriteDigit(value / power);
        return true;
    }

    // The leading digits: "d" is enough up to nine days, "dddd" for every wait that the game knows.
    private static bool WriteTotalDays(int days, int count)
    {
        var digits = 1;
        while (days >= PowerOfTen(digits) && digits < 9)
            digits++;
        for (var i = 1; i <= Math.Min(count, 4) && i <= digits; i++)
            WriteDigit(days / PowerOfTen(digits - i));
        return true;
    }

    private static bool WriteFraction(int fraction, int count)
    {
        for (var i = 1; i <= Math.Min(count, FractionDigits); i++)
            WriteDigit(fraction / PowerOfTen(FractionDigits - i));
        return true;
    }

    private static bool DropTrailingZeros(int atMost)
    {
        for (; atMost > 0 && PreStore.Last == '0'; atMost--)
            PreStore.RemoveLast();
        return true;
    }

    private static void WriteDigit(int value) => PreStore.Add(StandardNumberFormatProvider.ToCharaterLiteral(value));

    private static int PowerOfTen(int exponent)
    {
        var power = 1;
        while (exponent-- > 0)
            power *= 10;
        return power;
    }

    private struct Parts
    {
        public int Year, Month, Days, Hours, Minutes, Seconds;

        /// <summary>In ten-millionths of a second.</summary>
        public int Fraction;

        public bool IsDate;

        /// <summary>The hour can be written with AM and PM.</summary>
        public bool HasHalfDays;
    }
}
