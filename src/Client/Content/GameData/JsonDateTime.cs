namespace Thornmaw.Client;

/// <summary>A date as preferences hold it: {"value": UTC file time}.</summary>
public struct JsonDateTime
{
    public long value;

    public static implicit operator DateTime(JsonDateTime stored) => DateTime.FromFileTimeUtc(stored.value);

    public static implicit operator JsonDateTime(DateTime date) => new() { value = date.ToFileTimeUtc() };
}
