namespace Thornmaw.Services;

/// <summary>What clients note down for the host to read. The oldest events make room for new ones, so the log has a fixed size.</summary>
internal sealed class EventLog(Store store, TimeProvider time)
{
    private const long KeptBytes = 16 * 1024 * 1024;

    /// <summary>A row's length, with a flat share for its numbers and the store's own bookkeeping.</summary>
    private const string RowBytes = "length(CAST(body AS BLOB)) + length(name) + 64";

    private long _bytes = store.ReadNumber($"SELECT SUM({RowBytes}) FROM events");

    public void Write(string account, PlayerEventRequest request)
    {
        var body = Json.Write(request.Body);
        if (request.EventName.Length is 0 or > Limits.NameLength || body.Length > Limits.TextLength)
            throw new RefusedException(ServiceError.InvalidRequest, $"An event needs a name of up to {Limits.NameLength} letters and a short body.");
        store.Note("INSERT INTO events (account, name, time, body) VALUES (@1, @2, @3, @4)",
            account, request.EventName, TimeOf(request).ToUnixTimeMilliseconds(), body);
        _bytes += store.ReadNumber($"SELECT {RowBytes} FROM events WHERE number = last_insert_rowid()");
        if (_bytes <= KeptBytes)
            return;
        var end = store.ReadNumber("SELECT MIN(number) FROM events") + 512;
        _bytes -= store.ReadNumber($"SELECT SUM({RowBytes}) FROM events WHERE number < @1", end);
        store.Note("DELETE FROM events WHERE number < @1", end);
    }

    private DateTimeOffset TimeOf(PlayerEventRequest request) => request.Timestamp is { } noted ? noted.ToUniversalTime() : time.GetUtcNow();
}
