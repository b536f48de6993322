namespace Thornmaw.Services;

/// <summary>
/// A player's line to the server, for the whole run. Requests leave in order; their answers, and everything else that the
/// server says, wait until the program calls <see cref="Dispatch"/>, and are delivered there, never inside the request.
/// After a cut it connects again with growing pauses, signs in again, and renews listeners and on-disconnect writes.
/// </summary>
public sealed class ServiceClient
{
    private static readonly TimeSpan FirstPause = TimeSpan.FromSeconds(0.25);
    private static readonly TimeSpan LongestPause = TimeSpan.FromSeconds(8);

    private readonly Queue<Action> _local = new();
    private readonly SortedDictionary<int, Pending> _pending = [];
    private readonly List<byte[]> _unsent = [];
    private readonly Dictionary<string, Action<object?>> _listeners = [];
    private ServerRoute _route;
    private Task<IChannel>? _opening;
    private ServerLine? _line;
    private TimeSpan _pause;
    private TimeSpan _serverLead;
    private long _endedAt;
    private int _lastNumber;
    private bool _isReady;
    private bool _wasEverReady;
    private bool _isGivenUp;

    /// <summary>Starts to connect. Requests may be made at once: they wait for the line, and fail with the reason if it can't be had.</summary>
    public ServiceClient(ServerRoute route, TimeProvider? time = null)
    {
        (_route, Time) = (route, time ?? TimeProvider.System);
        Accounts = new AccountClient(this);
        Database = new DatabaseClient(this);
        Relay = new RelayClient(this);
        Open();
    }

    public AccountClient Accounts { get; }
    public DatabaseClient Database { get; }
    public RelayClient Relay { get; }

    /// <summary>The server has let the client in, and the line stands.</summary>
    public bool IsConnected => _isReady && _line is { HasEnded: false };

    /// <summary>Why there is no line; null while there is one, and before the first attempt has ended.</summary>
    public ServiceError? ConnectionError { get; private set; }

    /// <summary>Raised inside <see cref="Dispatch"/> when a line that stood is cut.</summary>
    public event Action? Disconnected;

    /// <summary>Raised inside <see cref="Dispatch"/> when the client is back after a cut, signed in as before.</summary>
    public event Action? Reconnected;

    /// <summary>The date by the server's clock, which may be hours away from this machine's.</summary>
    public DateTimeOffset ServerNow => Time.GetUtcNow() + _serverLead;

    internal TimeProvider Time { get; }

    /// <summary>
    /// Where datagrams go: to the address that has answered, since another one of the same host may be silent. Null for a server in
    /// the same process, and for a name behind a proxy, which may be the only one to know it.
    /// </summary>
    internal string? ServerHost => (_line?.Channel as WebSocketChannel)?.ServerAddress;

    /// <summary>Counts the messages that came on the ordered channel.</summary>
    internal int ReceivedCount { get; private set; }

    /// <summary>Delivers what has arrived. To be called once a frame on the main thread.</summary>
    public void Dispatch()
    {
        // Runs only the actions that are waiting now: those that they add have to wait for a later frame.
        for (var count = _local.Count; count > 0 && _local.TryDequeue(out var action); count--)
            action();
        if (_line is { } line)
        {
            var hasEnded = line.HasEnded;
            while (_line == line && line.Arrived.TryDequeue(out var message))
                Deliver(message);
            if (hasEnded && _line == line)
                End(ServiceError.NoConnection("The connection to the server was lost."));
        }
        else if (_opening is { IsCompleted: true })
            FinishOpening();
        else if (_opening is null && !_isGivenUp && Time.GetElapsedTime(_endedAt) >= _pause)
            Open();
        Relay.Dispatch();
    }

    /// <summary>Calls back when the server has let the client in. Without a line, it tries to connect at once.</summary>
    public void Reach(Action reached, Action<ServiceError> failed)
    {
        ConnectNow();
        Request(new Greeting(Greeting.OwnVersion, ContentFingerprint.Current), reached, failed);
    }

    /// <summary>Goes to another server from now on, where nobody is signed in yet.</summary>
    public void MoveTo(ServerRoute route)
    {
        _route = route;
        Accounts.SessionTicket = null;
        DropOpening();
        End(ServiceError.NoConnection("The game plays on another server now."));
        GiveUpLost();
        ConnectNow();
    }

    /// <summary>Ends the line for good.</summary>
    public void Disconnect()
    {
        _isGivenUp = true;
        CutLine();
        DropOpening();
    }

    /// <summary>Ends the line as a bad network would; the client then finds the server again by itself.</summary>
    public void CutLine() => _line?.Close();

    /// <summary>Connects without waiting for the end of the pause between two attempts.</summary>
    internal void ConnectNow()
    {
        if (_line is null && _opening is null && !_isGivenUp)
            Open();
    }

    /// <summary>Sends a request. Exactly one of the two callbacks is called, later.</summary>
    /// <param name="waitsForLine">Between two attempts to connect, the request waits for the next one in place of failing.</param>
    /// <param name="outlivesLine">When the line is cut before the answer, the request is sent again on the next one.</param>
    internal void Request(string name, object? body, Action<object?>? answered = null, Action<ServiceError>? failed = null, bool waitsForLine = false,
        bool outlivesLine = false)
    {
        var message = new Envelope(++_lastNumber, name, body).ToBytes();
        var isBetweenAttempts = _line is null && _opening is null;
        if (message.Length > Limits.MessageBytes)
            Later(() => failed?.Invoke(new(ServiceError.InvalidRequest, $"The request '{name}' is too long.")));
        else if (isBetweenAttempts && (_isGivenUp || !waitsForLine))
        {
            var error = ConnectionError!;
            Later(() => failed?.Invoke(error));
        }
        else
        {
            _pending[_lastNumber] = new Pending(answered, failed) { Repeated = outlivesLine ? message : null, HasLeft = _isReady };
            if (_isReady)
                _line!.Channel.Send(message);
            else
                _unsent.Add(message);
        }
    }

    internal void Request(IMessage request, Action? done = null, Action<ServiceError>? failed = null) =>
        Request(request.GetType().Name, Records.ToValue(request), _ => done?.Invoke(), failed);

    internal void Request<TAnswer>(IMessage request, Action<TAnswer> answered, Action<ServiceError>? failed = null, bool waitsForLine = false) =>
        Request(request.GetType().Name, Records.ToValue(request), answer => answered(Records.Read<TAnswer>(answer)), failed, waitsForLine);

    internal void Listen<T>(Action<T> listener) where T : IMessage => _listeners.Add(typeof(T).Name, body => listener(Records.Read<T>(body)));

    /// <summary>Runs in the next <see cref="Dispatch"/>.</summary>
    internal void Later(Action action) => _local.Enqueue(action);

    /// <summary>Asks what has become of the requests whose answers were lost with an earlier line. Only their own account may ask.</summary>
    internal void AskAgain()
    {
        foreach (var pending in _pending.Values.Where(static pending => pending.IsLost))
        {
            pending.IsLost = false;
            _line!.Channel.Send(pending.Repeated!);
        }
    }

    /// <summary>Fails the requests whose answers were lost: another account plays now, which may not ask for them.</summary>
    internal void GiveUpLost()
    {
        var reason = new ServiceError(ServiceError.NotSignedIn, "Another account plays now. What became of this shows in the earlier one.");
        foreach (var pending in Take(static pending => pending.IsLost))
            pending.Failed?.Invoke(reason);
    }

    internal void SendInput(ReadOnlySpan<byte> message) => _line?.Channel.Send(InputRelay.Marked(message));

    private void Open()
    {
        _opening = _route.Open();
        // A failure is told in a later frame, like every answer.
        if (_opening.IsCompletedSuccessfully)
            FinishOpening();
    }

    private void DropOpening()
    {
        if (_opening is not { } opening)
            return;
        _opening = _isGivenUp ? Task.FromException<IChannel>(new IOException("The game has hung up.")) : null;
        opening.ContinueWith(opened => new ServerLine(opened.Result, _ => { }).Close(), CancellationToken.None, TaskContinuationOptions.OnlyOnRanToCompletion,
            TaskScheduler.Default);
    }

    private void FinishOpening()
    {
        var opening = _opening!;
        _opening = null;
        if (!opening.IsCompletedSuccessfully)
        {
            End(ServiceError.Unreachable(opening.Exception?.InnerException));
            return;
        }
        _line = new ServerLine(opening.Result, Relay.ReceiveInput);
        Handshake(new Greeting(Greeting.OwnVersion, ContentFingerprint.Current), answer =>
        {
            _serverLead = DateTimeOffset.FromUnixTimeMilliseconds(Records.Read<Welcome>(answer).Date) - Time.GetUtcNow();
            Resume();
        }, End);
    }

    private void Resume()
    {
        if (Accounts.SessionTicket is not { } ticket)
        {
            BecomeReady();
            return;
        }
        Handshake(new ResumeSession(ticket), _ =>
        {
            Accounts.IsSignedIn = true;
            BecomeReady();
        }, error =>
        {
            if (error.Code != ServiceError.NotSignedIn)
            {
                End(error);
                return;
            }
            Accounts.SessionTicket = null;
            BecomeReady();
        });
    }

    /// <summary>Sends a request ahead of those that wait for the line.</summary>
    private void Handshake(IMessage request, Action<object?> done, Action<ServiceError> refused)
    {
        var line = _line!;
        _pending[++_lastNumber] = new Pending(done, error =>
        {
            if (_line == line)
                refused(error);
        });
        line.Channel.Send(Envelope.Of(_lastNumber, request).ToBytes());
    }

    private void BecomeReady()
    {
        var isBack = _wasEverReady;
        (_isReady, _wasEverReady, _pause, ConnectionError) = (true, true, TimeSpan.Zero, null);
        if (Accounts.IsSignedIn)
            AskAgain();
        foreach (var message in _unsent)
            _line!.Channel.Send(message);
        _unsent.Clear();
        foreach (var pending in _pending.Values)
            pending.HasLeft = true;
        if (Accounts.IsSignedIn)
            Database.Renew();
        if (isBack)
            Reconnected?.Invoke();
    }

    private void End(ServiceError reason)
    {
        var wasReady = _isReady;
        _line?.Close();
        foreach (var pending in _pending.Values)
            pending.IsLost = pending is { HasLeft: true, Repeated: not null };
        var unanswered = Take(static pending => !pending.IsLost);
        _unsent.Clear();
        (_line, _isReady, ConnectionError, Accounts.IsSignedIn) = (null, false, reason, false);
        _endedAt = Time.GetTimestamp();
        _pause = TimeSpan.FromTicks(Math.Clamp(_pause.Ticks * 2, FirstPause.Ticks, LongestPause.Ticks));
        Database.LineEnded();
        foreach (var pending in unanswered)
            pending.Failed?.Invoke(reason);
        if (!wasReady)
            return;
        Relay.LineEnded();
        Disconnected?.Invoke();
    }

    private Pending[] Take(Func<Pending, bool> isMeant)
    {
        var taken = _pending.Where(request => isMeant(request.Value)).ToArray();
        foreach (var (number, _) in taken)
            _pending.Remove(number);
        return [.. taken.Select(static request => request.Value)];
    }

    private void Deliver(byte[] bytes)
    {
        ReceivedCount++;
        Envelope message;
        try
        {
            message = Envelope.FromServer(bytes);
        }
        catch (WireFormatException fault)
        {
            End(ServiceError.NoConnection($"The server can't be understood: {fault.Message}"));
            return;
        }
        if (message.Number == 0)
            _listeners.GetValueOrDefault(message.Name)?.Invoke(message.Body);
        else if (!_pending.Remove(message.Number, out var pending))
            return;
        else if (message.Name == Envelope.Refused)
            pending.Failed?.Invoke(Records.Read<ServiceError>(message.Body));
        else
            pending.Answered?.Invoke(message.Body);
    }

    private sealed class Pending(Action<object?>? answered, Action<ServiceError>? failed)
    {
        public Action<object?>? Answered => answered;
        public Action<ServiceError>? Failed => failed;

        /// <summary>The message, if it is to be sent again after a cut.</summary>
        public byte[]? Repeated { get; init; }

        public bool HasLeft { get; set; }

        /// <summary>Sent, but cut off before the answer, so it may have been carried out. Unsent requests simply fail.</summary>
        public bool IsLost { get; set; }
    }
}
