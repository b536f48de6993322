namespace Thornmaw.Services;

/// <summary>A connected client, as the server sees it.</summary>
internal sealed class Visitor(IChannel channel, string? address, TimeProvider time, List<Visitor> withMail)
{
    private readonly List<byte[]> _outbox = [];
    private volatile bool _hasHungUp;
    private int _isQueued;

    /// <summary>The client's network address; null for this machine.</summary>
    public string? Address => address;

    /// <summary>Set when the line is let in.</summary>
    public Household Household { get; set; } = null!;

    /// <summary>So much is still on its way to the client that it must read some before its next request is handled.</summary>
    public bool IsBehind => channel.UnsentBytes > Limits.UnsentBytes;

    /// <summary>The size of what the current request is about to send to the client.</summary>
    public int MailBytes => _outbox.Sum(message => message.Length);

    public Inbox Inbox { get; } = new(time);

    /// <summary>The line has ended.</summary>
    public bool HasHungUp { get => _hasHungUp; set => _hasHungUp = value; }

    /// <summary>As a timestamp.</summary>
    public long OpenedAt { get; } = time.GetTimestamp();

    public bool HasGreeted { get; set; }

    /// <summary>Set by signing in, for as long as the line lasts.</summary>
    public string? AccountId { get; set; }

    /// <summary>The ticket that the line's sign-in returned, or with which the line has resumed a session.</summary>
    public string? SessionTicket { get; set; }

    /// <summary>The credential that the line signed in with; null when it has only resumed a session.</summary>
    public (CredentialKind Kind, string Secret)? Credential { get; set; }

    /// <summary>Wrong passwords and secrets that were tried on this line.</summary>
    public int Failures { get; set; }

    public int AccountsCreated { get; set; }

    /// <summary>The request that can't be answered yet, and what it waits for.</summary>
    public (Envelope Request, Func<bool> IsReady)? Postponed { get; set; }

    /// <summary>What the handler of a postponed request keeps for its next run; gone with the answer.</summary>
    public object? RequestState { get; set; }

    /// <summary>The client's place in a running match.</summary>
    public MatchSeat? Seat { get; set; }

    public string RequireAccount() => AccountId ?? throw new RefusedException(ServiceError.NotSignedIn, "Sign in first.");

    /// <summary>
    /// The result of slow work. The current request is postponed until the worker has finished, and then runs again. A
    /// household gets only one such piece of work at a time.
    /// </summary>
    public T Await<T>(Worker worker, Func<T> work)
    {
        if (RequestState is null && Household.SlowWork is { IsCompleted: false } other)
            throw new PostponedException(() => other.IsCompleted);
        var job = (Task<T>)(RequestState ??= Household.SlowWork = worker.Start(work));
        return job.IsCompleted ? job.GetAwaiter().GetResult() : throw new PostponedException(() => job.IsCompleted);
    }

    /// <summary>True when the visitor didn't stand in the server's queue yet; may be called from any thread.</summary>
    public bool TryMarkQueued() => Interlocked.Exchange(ref _isQueued, 1) == 0;

    public void ClearQueued() => Interlocked.Exchange(ref _isQueued, 0);

    /// <summary>Messages leave when the current request has been saved; a refused request sends none.</summary>
    public void Send(IMessage message) => Send(Envelope.Of(0, message).ToBytes());

    public void Send(byte[] message)
    {
        if (_outbox.Count == 0)
            withMail.Add(this);
        _outbox.Add(message);
    }

    public void Deliver()
    {
        foreach (var message in _outbox)
            channel.Send(message);
        _outbox.Clear();
    }

    /// <summary>Sends at once, without waiting for the current request; may be called from any thread.</summary>
    public void SendNow(byte[] message) => channel.Send(message);

    public void DropMail() => _outbox.Clear();

    /// <summary>Ends the line; requests that still wait are never carried out.</summary>
    public void CutOff()
    {
        Inbox.Shut();
        channel.Close();
    }
}
