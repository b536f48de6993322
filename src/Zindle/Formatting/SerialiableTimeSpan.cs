using Thornmaw.Engine;

namespace ZindleTools.API;

/// <summary>A time span that scene files can hold.</summary>
[Storable]
public struct SerialiableTimeSpan
{
    public int hours;
    public int minutes;
    public int seconds;
    public int milliseconds;
    public int days;

    public SerialiableTimeSpan(TimeSpan span) =>
        (hours, minutes, seconds, milliseconds, days) = (span.Hours, span.Minutes, span.Seconds, span.Milliseconds, span.Days);

    public SerialiableTimeSpan(long ticks) : this(new TimeSpan(ticks)) { }

    public readonly TimeSpan ToTimeSpan() => new(days, hours, minutes, seconds, milliseconds);
}
