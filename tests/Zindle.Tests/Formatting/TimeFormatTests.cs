using Xunit;
using ZindleTools.API;
using ZindleTools.Collections;

namespace Thornmaw.Zindle.Tests.Formatting;

public sealed class TimeFormatTests
{
    private char[]? _text;

    [Theory]
    [InlineData("HH:mm:ss", 3725.5, "01:02:05")]
    [InlineData("H:m:s", 3725.5, "1:2:5")]
    [InlineData("mm'm' ss's'", 65.0, "01m 05s")]
    [InlineData("HH", 90_000.0, "01")]
    [InlineData("hh tt", 12 * 3600.0, "00 PM")]
    [InlineData("fff", 1.05, "050")]
    [InlineData("s.FFF", 1.05, "1.05")]
    [InlineData("ss.F", 3.0, "03.")]
    [InlineData("d", 15 * 86_400.0, "1")]
    [InlineData("dd", 15 * 86_400.0, "15")]
    [InlineData("ddd", 105 * 86_400.0, "105")]
    [InlineData("dddd", 0.0, "0")]
    [InlineData("HHH MM yy", 3600.0, "HHH MM yy")]
    [InlineData("ss", -5.0, "00")]
    [InlineData("ss 'open", 5.0, "05 open")]
    public void Seconds(string format, double seconds, string expected)
    {
        DateTimeFormatProvider.ToDistinctCharArray(seconds, format, ref _text);
        Assert.Equal(expected, new string(_text).TrimEnd('\0'));
    }

    [Theory]
    [InlineData("d.M.yyyy H:mm:ss", "9.12.2009 15:04:05")]
    [InlineData("dd/MM/yy hh:m:s t", "09/12/09 03:4:5 PM")]
    [InlineData("y yyy yyyyy", "9 009 02009")]
    [InlineData("fff FFFF ddd", "007 007 ddd")]
    public void Dates(string format, string expected)
    {
        DateTimeFormatProvider.ToDistinctCharArray(new DateTime(2009, 12, 9, 15, 4, 5, 7), format, ref _text);
        Assert.Equal(expected, new string(_text).TrimEnd('\0'));
    }

    [Fact]
    public void SpansHaveNeitherMonthsNorHalvesOfADay()
    {
        var span = new SerialiableTimeSpan(new TimeSpan(12, 25, 0, 9, 40)).ToTimeSpan();
        DateTimeFormatProvider.ToDistinctCharArray(span, "dd HH:mm:ss.ff h t", ref _text);
        Assert.Equal("13 01:00:09.04 h t", new string(_text));
    }
}
