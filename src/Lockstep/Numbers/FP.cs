using System.Globalization;
using System.Runtime.CompilerServices;

namespace Thornmaw.Lockstep;

/// <summary>
/// The simulation's number type: a 64-bit integer with 16 fractional bits, equal on every machine. Products, quotients
/// and conversions are cut towards zero, so that a match mirrored left to right plays mirrored to the last bit.
/// </summary>
public readonly struct FP : IEquatable<FP>, IComparable<FP>, IComparable, IFormattable
{
    public const int FractionalBits = 16;

    public readonly long RawValue;

    private const long RawOne = 1L << FractionalBits;

    private FP(long raw) => RawValue = raw;

    public static FP Zero => default;
    public static FP One => new(RawOne);
    public static FP Half => new(RawOne / 2);
    public static FP MinusOne => new(-RawOne);
    public static FP MaxValue => new(long.MaxValue);

    /// <summary>The tolerance of comparisons: none, because fixed-point results are exact everywhere.</summary>
    public static FP Epsilon => default;

    public static FP Pi => new(205887);
    public static FP PiOver2 => new(102944);
    public static FP Deg2Rad => new(1143);
    public static FP Rad2Deg => new(3754936);

    public static FP FromRaw(long raw) => new(raw);

    /// <summary>Reads a decimal number ("-0.25") without any floating-point step; digits finer than the format are cut.</summary>
    public static FP Parse(ReadOnlySpan<char> text) =>
        TryParse(text, out var value)
            ? value
            : throw new FormatException($"'{text}' is no decimal number within the range of fixed point.");

    public static bool TryParse(ReadOnlySpan<char> text, out FP value)
    {
        value = default;
        if (!decimal.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var exact))
            return false;
        // Decimals are integers with a power of ten, so this product is exact for every text that content uses.
        if (exact is > 140_737_488_355_327m or < -140_737_488_355_327m)
            return false;
        value = new((long)decimal.Truncate(exact * RawOne));
        return true;
    }

    public static implicit operator FP(int value) => new((long)value << FractionalBits);
    public static explicit operator FP(long value) => new(value << FractionalBits);
    public static explicit operator int(FP value) => (int)(value.RawValue / RawOne);
    public static explicit operator long(FP value) => value.RawValue / RawOne;

    /// <summary>For drawing and for people to read. Nothing that a tick computes may pass through here.</summary>
    public double AsDouble => RawValue / (double)RawOne;

    /// <summary>For drawing and for people to read. Nothing that a tick computes may pass through here.</summary>
    public float AsFloat => (float)AsDouble;

    public static explicit operator double(FP value) => value.AsDouble;
    public static explicit operator float(FP value) => value.AsFloat;

    /// <summary>For input from sticks and pointers, which is converted once and sent as the resulting number.</summary>
    public static FP FromDouble(double value) => new((long)(value * RawOne));

    public static FP operator +(FP a, FP b) => new(a.RawValue + b.RawValue);
    public static FP operator -(FP a, FP b) => new(a.RawValue - b.RawValue);
    public static FP operator -(FP a) => new(-a.RawValue);
    public static FP operator +(FP a) => a;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static FP operator *(FP a, FP b) => new(Wide.MultiplyShift(a.RawValue, b.RawValue));

    public static FP operator *(FP a, int b) => new(a.RawValue * b);
    public static FP operator *(int a, FP b) => new(a * b.RawValue);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static FP operator /(FP a, FP b) => new(Wide.ShiftDivide(a.RawValue, b.RawValue));

    public static FP operator /(FP a, int b) => new(a.RawValue / b);
    public static FP operator %(FP a, FP b) => new(a.RawValue % b.RawValue);

    public static bool operator ==(FP a, FP b) => a.RawValue == b.RawValue;
    public static bool operator !=(FP a, FP b) => a.RawValue != b.RawValue;
    public static bool operator <(FP a, FP b) => a.RawValue < b.RawValue;
    public static bool operator >(FP a, FP b) => a.RawValue > b.RawValue;
    public static bool operator <=(FP a, FP b) => a.RawValue <= b.RawValue;
    public static bool operator >=(FP a, FP b) => a.RawValue >= b.RawValue;

    public int CompareTo(FP other) => RawValue.CompareTo(other.RawValue);
    public int CompareTo(object? other) => other is FP number ? CompareTo(number) : 1;
    public bool Equals(FP other) => RawValue == other.RawValue;
    public override bool Equals(object? other) => other is FP number && Equals(number);
    public override int GetHashCode() => (int)RawValue ^ (int)(RawValue >> 32);

    public override string ToString() => ToString(null, CultureInfo.InvariantCulture);

    public string ToString(string? format, IFormatProvider? provider) =>
        (RawValue / (decimal)RawOne).ToString(format ?? "0.#####", provider ?? CultureInfo.InvariantCulture);
}
