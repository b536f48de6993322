namespace Thornmaw.Services;

/// <summary>A connected client, as the server sees it.</summary>
internal sealed class Visitor(IChannel channel, TimeProvider time, List<Visitor> withMail)
{
    private static readonly TimeSpan SignInLasts = TimeSpan.FromDays(1);

    private readonly List<byte[]> _outbox = [];
    private long _signedIn;
    private double _credit = Limits.MessagesPerSecond * 10;
    private long _lastMessage = time.GetTimestamp();

    /// <summary>Set by signing in, which holds for a day.</summary>
    public string? AccountId
    {
        get;
        set => (field, _signedIn) = (value, time.GetTimestamp());
    }

    /// <summary>Wrong passwords and secrets that were tried on this line.</summary>
    public int Failures { get; set; }

    /// <summary>The client's place in a running match.</summary>
    public MatchSeat? Seat { get; set; }

    public string RequireAccount() =>
        AccountId is { } account && time.GetElapsedTime(_signedIn) < SignInLasts
            ? account
            : throw new RefusedException(ServiceError.NotSignedIn, "Sign in first.");

    /// <summary>Messages go out when the request at hand has been kept; a refused one sends none.</summary>
    public void Send(string name, object? body) => Answer(0, name, body);

    public void Answer(int number, string name, object? body)
    {
        if (_outbox.Count == 0)
            withMail.Add(this);
        _outbox.Add(new Envelope(number, name, body).ToBytes());
    }

    public void Deliver()
    {
        foreach (var message in _outbox)
            channel.Send(message);
        _outbox.Clear();
    }

    /// <summary>Sends past the requests; may be called from any thread.</summary>
    public void SendNow(byte[] message) => channel.Send(message);

    public void DropMail() => _outbox.Clear();

    public void Close() => channel.Close();

    /// <summary>False when the client talks far more than any game would.</summary>
    public bool MayTalk()
    {
        var now = time.GetTimestamp();
        _credit = Math.Min(_credit + time.GetElapsedTime(_lastMessage, now).TotalSeconds * Limits.MessagesPerSecond, Limits.MessagesPerSecond * 10);
        _lastMessage = now;
        return --_credit >= 0;
    }
}
