using System.Globalization;

namespace Thornmaw.Client;

/// <summary>Writes sizes of files as people read them.</summary>
public static class ByteSize
{
    private static readonly string[] SizeSuffixes = ["bytes", "KB", "MB", "GB", "TB", "PB", "EB", "ZB", "YB"];

    /// <summary>"1.5 MB" for 1,572,864 and one decimal place.</summary>
    public static string SizeSuffix(long value, int decimalPlaces)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(decimalPlaces);
        if (value < 0)
            return "-" + SizeSuffix(value == long.MinValue ? long.MaxValue : -value, 1);
        var (scaled, step) = ((decimal)value, 0);
        for (; scaled >= 1024; step++)
            scaled /= 1024;
        // Four digits before the point would be hard to read.
        if (Math.Round(scaled, decimalPlaces) >= 1000)
            (scaled, step) = (scaled / 1024, step + 1);
        return $"{scaled.ToString("N" + decimalPlaces, CultureInfo.InvariantCulture)} {SizeSuffixes[step]}";
    }
}
