using Xunit;

namespace Thornmaw.Zindle.Tests.Formatting;

public sealed class NumberFormatTests
{
    private char[]? _text;

    [Theory]
    // Digits are cut, but only digits that the number really has.
    [InlineData("N0", 1234567.89, "1,234,567")]
    [InlineData("N2", 1234.5, "1,234.50")]
    [InlineData("N4", 1.23456, "1.2345")]
    [InlineData("N2", 2.3, "2.30")]
    [InlineData("N2", 0.29, "0.29")]
    [InlineData("F2", 2.675, "2.67")]
    [InlineData("F0", 999.9999999999999, "1000")]
    [InlineData("F2", 0.05, "0.05")]
    [InlineData("f", 0.0, "0.00")]
    [InlineData("F1", -0.0, "0.0")]
    [InlineData("N1", -1234567.89, "-1,234,567.8")]
    [InlineData("F0", 9007199254740991.0, "9007199254740991")]
    [InlineData("N0", 1e21, "1,000,000,000,000,000,000,000")]
    [InlineData("P0", 0.29, "29%")]
    [InlineData("P1", 0.125, "12.5%")]
    [InlineData("P0", 12.5, "1250%")]
    [InlineData("D5", 42.9, "00042")]
    [InlineData("D", -7.0, "-7")]
    [InlineData("D", 0.0, "0")]
    [InlineData("X", 255.0, "FF")]
    [InlineData("x4", 255.0, "00ff")]
    [InlineData("X", 0.0, "0")]
    [InlineData("X", -1.0, "FF")]
    [InlineData("X", -128.0, "80")]
    [InlineData("X", -129.0, "FF7F")]
    [InlineData("X", -32769.0, "FF7FFF")]
    [InlineData("E", 1234.5, "1.234500E+003")]
    [InlineData("e2", 0.05, "5.00e-002")]
    [InlineData("E0", -1e-300, "-1E-300")]
    [InlineData("G", 1234.5, "1234.50")]
    [InlineData("G3", 1234.5678, "1.234E+03")]
    [InlineData("g", 0.00001234, "1.234000e-05")]
    [InlineData("R", -1234.0625, "-1234.0625")]
    [InlineData("R", 0.1, "0.1")]
    [InlineData("R", 1e17, "100000000000000000")]
    [InlineData("R", 0.0, "0")]
    // Everything else in a format.
    [InlineData("N12", 1.5, "1.500000000000")]
    [InlineData("N123", 1.5, "1.5000000000003")]
    [InlineData("'N0", 5.0, "N0")]
    [InlineData("A: N0", 5.0, "A: 5")]
    [InlineData("A12-F0'", 5.0, "A-5")]
    [InlineData("", 5.0, "")]
    [InlineData("N0", double.PositiveInfinity, "-")]
    [InlineData("X", double.NegativeInfinity, "-")]
    public void Formats(string format, double value, string expected)
    {
        StandardNumberFormatProvider.ToDistinctCharArray(value, format, ref _text);

        Assert.Equal(expected, new string(_text).TrimEnd('\0'));
    }

    [Fact]
    public void EveryHundredthShowsItsOwnDigits()
    {
        for (var i = 0; i <= 10_000; i++)
        {
            StandardNumberFormatProvider.ToDistinctCharArray(i / 100.0, "F2", ref _text);
            Assert.Equal($"{i / 100}.{i % 100:00}", new string(_text).TrimEnd('\0'));
        }
    }

    [Fact]
    public void TheArrayIsKeptUntilATextOutgrowsIt()
    {
        Assert.True(StandardNumberFormatProvider.ToDistinctCharArray(100, "N0", ref _text));
        var array = _text;
        Assert.False(StandardNumberFormatProvider.ToDistinctCharArray(7, "N0", ref _text));
        Assert.Equal("7\0\0", new string(_text));
        Assert.Same(array, _text);

        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 1000; i++)
            StandardNumberFormatProvider.ToDistinctCharArray(i / 7.0, "F1", ref _text);
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 100);
    }
}
