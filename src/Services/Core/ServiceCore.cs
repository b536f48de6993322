using System.Collections.Concurrent;
using Microsoft.Data.Sqlite;

namespace Thornmaw.Services;

/// <summary>
/// The server itself, whether it runs inside a player's game or on its own for many players. One thread handles one request
/// after another, so nothing in here needs a lock. Clients whose requests have taken the least time come first. Only match
/// input doesn't wait for this thread.
/// </summary>
public sealed class ServiceCore : IDisposable
{
    private static readonly TimeSpan TickLength = TimeSpan.FromMilliseconds(50);

    /// <summary>How long a new line may stay silent before it is cut off. A game sends its first request at once.</summary>
    private static readonly TimeSpan TimeToAsk = TimeSpan.FromSeconds(30);

    private readonly BlockingCollection<Action> _work = [];
    private readonly Dictionary<string, Handler> _handlers = [];
    private readonly HashSet<Visitor> _visitors = [];
    private readonly Dictionary<string, Household> _households = [];
    private readonly FairQueue<Household> _turns = new();
    private readonly HashSet<Visitor> _behind = [];
    private readonly Burdens _burdens;
    private readonly List<Visitor> _postponed = [];
    private readonly List<Visitor> _withMail = [];
    private readonly List<Worker> _workers = [];
    private readonly List<Action> _ticks = [];
    private readonly List<Action<Visitor>> _leaveActions = [];
    private readonly ServiceOptions _options;
    private readonly Store _store;
    private readonly DatabaseServer _database;
    private readonly Thread? _thread;
    private long _lastTick;
    private volatile bool _isStopping;

    /// <exception cref="IOException">The store can't be opened, or another program has it open.</exception>
    public ServiceCore(ServiceOptions options)
    {
        (_options, _burdens) = (options, new(options.Time));
        Log = new LimitedLog(options.Log, options.Time).Write;
        _store = new Store(options.StorePath);
        try
        {
            Handle<Greeting, Welcome>(Greet, beforeSignIn: true);
            var book = new AccountBook(_store, options.Time);
            Relay = new RelayServer(this, options);
            _database = new DatabaseServer(this, _store, new DataRules(book, Relay, options.Content), Log);
            World = new AccountServer(this, _store, book, _database, options).World;
            var draws = new MatchDraws(book, options.DrawSeed);
            _ = new MatchRoomGuard(this, new Matcher(this, _database, book, draws, options), book, draws, options.Content);
            if (options.News is { } tell)
                _ = new HostLog(this, book, new LimitedLog(tell, Time, linesPerMinute: 60).Write);
            Keep();
        }
        catch (Exception fault)
        {
            Release();
            if (fault is SqliteException damage)
                throw Store.Fault(options.StorePath, damage);
            throw;
        }
        _lastTick = Time.GetTimestamp();
        if (options.IsDriven)
            return;
        _thread = new Thread(Run) { Name = "Services", IsBackground = true };
        _thread.Start();
    }

    internal RelayServer Relay { get; }

    /// <summary>For tools that book matches which no room has played.</summary>
    internal ScriptWorld World { get; }

    internal bool IsStopping => _isStopping;

    /// <summary>Writes to the host's log, at a limited rate because clients can cause messages at will.</summary>
    internal Action<string> Log { get; }

    internal TimeProvider Time => _options.Time;

    internal IReadOnlyCollection<Visitor> Visitors => _visitors;

    /// <summary>Serves a client until its channel closes.</summary>
    /// <param name="address">The client's network address, for limits on all its lines together; null for this machine.</param>
    public void Accept(IChannel channel, string? address = null)
    {
        var visitor = new Visitor(channel, address, Time, _withMail);
        channel.Received = message => Arrive(visitor, message);
        channel.Closed = () =>
        {
            visitor.HasHungUp = true;
            visitor.Inbox.HangUp();
            QueueTurn(visitor);
        };
        Post(() => Admit(visitor));
        channel.Start();
        if (_isStopping)
            channel.Close();
    }

    /// <summary>Lets a driven server do all that has arrived and all that is due by its clock.</summary>
    public void Step()
    {
        if (!_options.IsDriven)
            throw new InvalidOperationException("This server has a thread of its own: set IsDriven to step it by hand.");
        if (_isStopping)
            return;
        Relay.Inputs.Update();
        TickIfDue();
        DoWaitingWork();
    }

    /// <summary>Carries out what has arrived, saves it, ends every line and stops.</summary>
    public void Dispose()
    {
        if (_isStopping)
            return;
        _isStopping = true;
        Post(() => { });
        _thread?.Join();
        DoWaitingWork();
        foreach (var visitor in _visitors.ToArray())
        {
            visitor.CutOff();
            Attempt(() => Leave(visitor));
        }
        Attempt(Relay.CloseRooms);
        foreach (var worker in _workers)
            worker.Dispose();
        DoWaitingWork();
        Release();
    }

    /// <summary>Runs on the server's thread, in order.</summary>
    internal void Post(Action work) => _work.Add(work);

    /// <summary>Answers a kind of request. The handler returns the answer or throws a <see cref="RefusedException"/>.</summary>
    internal void Handle(string name, Func<Visitor, object?, object?> answer, bool beforeSignIn = false) =>
        _handlers.Add(name, new Handler(answer, beforeSignIn));

    internal void Handle<TRequest, TAnswer>(Func<Visitor, TRequest, TAnswer> answer, bool beforeSignIn = false) where TRequest : IMessage =>
        Handle(typeof(TRequest).Name, (visitor, body) => Records.ToValue(answer(visitor, Records.Read<TRequest>(body))), beforeSignIn);

    /// <summary>Carries out a kind of request whose answer says only that it was done.</summary>
    internal void Handle<TRequest>(Action<Visitor, TRequest> carryOut, bool beforeSignIn = false) where TRequest : IMessage =>
        Handle(typeof(TRequest).Name, (visitor, body) =>
        {
            carryOut(visitor, Records.Read<TRequest>(body));
            return null;
        }, beforeSignIn);

    /// <summary>Carries out one request as a part of another.</summary>
    internal object? Answer(Visitor visitor, string name, object? body) => HandlerFor(visitor, name).Answer(visitor, body);

    /// <summary>Calls the action some twenty times a second.</summary>
    internal void OnTick(Action action) => _ticks.Add(action);

    /// <summary>Calls the action when a line ends, and when it signs in to another account.</summary>
    internal void OnLeave(Action<Visitor> action) => _leaveActions.Add(action);

    internal Worker StartWorker(string name)
    {
        _workers.Add(new Worker(name, _options.IsDriven, () => Post(ResumePostponed)));
        return _workers[^1];
    }

    /// <summary>Gives up all that the line holds for its account. That is saved even if the current request fails.</summary>
    internal void SignOut(Visitor visitor)
    {
        if (visitor.AccountId is null)
            return;
        Keep();
        foreach (var action in _leaveActions)
            Attempt(() =>
            {
                action(visitor);
                Charge(visitor);
            });
        (visitor.AccountId, visitor.SessionTicket) = (null, null);
    }

    /// <summary>Undoes what the current request has changed so far and was about to send. The request itself goes on.</summary>
    internal void Undo()
    {
        _store.Rollback();
        _database.Forget();
        foreach (var visitor in _withMail)
            visitor.DropMail();
        _withMail.Clear();
    }

    /// <summary>Saves everything that has changed so far, even if the current work fails later.</summary>
    internal void Keep()
    {
        _store.Commit();
        _database.Keep();
    }

    private void Run()
    {
        while (!_isStopping)
        {
            if (_work.TryTake(out var work, _turns.Count > 0 ? TimeSpan.Zero : TickLength))
                Attempt(work);
            else if (_turns.Count > 0)
                GiveTurn();
            TickIfDue();
        }
    }

    private void DoWaitingWork()
    {
        while (true)
        {
            if (_work.TryTake(out var work))
                Attempt(work);
            else if (_turns.Count > 0)
                GiveTurn();
            else
                return;
        }
    }

    private void TickIfDue()
    {
        if (Time.GetElapsedTime(_lastTick) < TickLength)
            return;
        _lastTick = Time.GetTimestamp();
        foreach (var tick in _ticks)
            Attempt(tick);
        Attempt(ResumePostponed);
        foreach (var visitor in _visitors)
            if (!visitor.Inbox.WasUsed && Time.GetElapsedTime(visitor.OpenedAt) > TimeToAsk)
                visitor.CutOff();
        _burdens.ForgetPaid();
        foreach (var visitor in _behind.Where(visitor => visitor.HasHungUp || !HasToWait(visitor)).ToArray())
        {
            _behind.Remove(visitor);
            QueueTurn(visitor);
        }
    }

    private void Admit(Visitor visitor)
    {
        var household = _households.GetValueOrDefault(visitor.Address ?? "") ?? new();
        _households[visitor.Address ?? ""] = visitor.Household = household;
        household.LineCount++;
        _visitors.Add(visitor);
    }

    private Welcome Greet(Visitor visitor, Greeting greeting)
    {
        if (greeting.Version != Greeting.OwnVersion || greeting.Fingerprint != ContentFingerprint.Current)
        {
            throw new RefusedException(ServiceError.WrongVersion,
                $"The server runs another version of the game ({Greeting.OwnVersion}, rules {ContentFingerprint.Current[..8]}) than you "
                + $"({greeting.Version}, rules {greeting.Fingerprint[..Math.Min(8, greeting.Fingerprint.Length)]}). "
                + "Get the same version as its host, then try again.");
        }
        visitor.HasGreeted = true;
        return new(Time.GetUtcNow().ToUnixTimeMilliseconds());
    }

    /// <summary>Called by the network's threads.</summary>
    private void Arrive(Visitor visitor, byte[] message)
    {
        if (_isStopping)
            return;
        if (IChannel.IsMatchInput(message))
            InputRelay.Receive(visitor, message);
        else if (visitor.Inbox.TryAdd(message))
            QueueTurn(visitor);
        else
            CutOff(visitor, "Too many messages.");
    }

    private void QueueTurn(Visitor visitor)
    {
        if (visitor.TryMarkQueued())
            Post(() => AwaitTurn(visitor));
    }

    private void AwaitTurn(Visitor visitor)
    {
        if (!_visitors.Contains(visitor))
            return;
        var household = visitor.Household;
        if (household.Turns.Count == 0)
            _turns.Add(household);
        household.Turns.Add(visitor);
    }

    /// <summary>Handles one request of one line, and charges the line and its household with the time that it took.</summary>
    private void GiveTurn()
    {
        var household = _turns.Take();
        var visitor = household.Turns.Take();
        var began = Time.GetTimestamp();
        Attempt(() => TakeTurn(visitor));
        var cost = Time.GetElapsedTime(began).TotalSeconds;
        _turns.Charge(household, cost);
        household.Turns.Charge(visitor, cost);
        if (household.Turns.Count > 0)
            _turns.Add(household);
        if (!_visitors.Contains(visitor))
            household.Turns.Forget(visitor);
        if (household.LineCount == 0)
            _turns.Forget(household);
    }

    private void TakeTurn(Visitor visitor)
    {
        visitor.ClearQueued();
        if (!_visitors.Contains(visitor) || visitor.Postponed is not null)
            return;
        var hasHungUp = visitor.HasHungUp;
        if (hasHungUp && _burdens.IsTooMuch(visitor.AccountId))
            visitor.Inbox.Shut();
        else if (!hasHungUp && HasToWait(visitor))
        {
            _behind.Add(visitor);
            return;
        }
        if (!visitor.Inbox.TryTake(out var message))
        {
            if (hasHungUp)
                Leave(visitor);
            return;
        }
        QueueTurn(visitor);
        Envelope request;
        try
        {
            request = Envelope.FromClient(message);
        }
        catch (WireFormatException fault)
        {
            CutOff(visitor, fault.Message);
            return;
        }
        Answer(visitor, request);
    }

    private bool HasToWait(Visitor visitor) => visitor.IsBehind || _burdens.IsTooMuch(visitor.AccountId);

    /// <summary>
    /// Charges the account for what its request is about to send to others. Only the largest amount for one receiver counts,
    /// because the danger is that a single line fills up.
    /// </summary>
    private void Charge(Visitor visitor)
    {
        var told = _withMail.Max(other => other == visitor ? 0 : (int?)other.MailBytes) ?? 0;
        if (told > 0 && visitor.AccountId is { } account)
            _burdens.Add(account, told);
    }

    private void ResumePostponed()
    {
        foreach (var visitor in _postponed.FindAll(visitor => visitor.HasHungUp || visitor.Postponed!.Value.IsReady()))
        {
            _postponed.Remove(visitor);
            var waiting = visitor.Postponed!.Value;
            Post(() =>
            {
                visitor.Postponed = null;
                QueueTurn(visitor);
                if (_visitors.Contains(visitor) && !visitor.HasHungUp)
                    Answer(visitor, waiting.Request);
                else
                    // Otherwise the next request would get this result, and a right password could open another account.
                    visitor.RequestState = null;
            });
        }
    }

    private void Answer(Visitor visitor, Envelope request)
    {
        try
        {
            var answer = HandlerFor(visitor, request.Name).Answer(visitor, request.Body);
            Keep();
            Charge(visitor);
            if (request.Number > 0)
                visitor.Send((request with { Body = answer }).ToBytes());
        }
        catch (PostponedException postponed)
        {
            Undo();
            visitor.Postponed = (request, postponed.IsReady);
            _postponed.Add(visitor);
            return;
        }
        catch (Exception fault)
        {
            Undo();
            Refuse(visitor, request, ErrorOf(fault, request));
        }
        visitor.RequestState = null;
    }

    private Handler HandlerFor(Visitor visitor, string name)
    {
        if (!visitor.HasGreeted && name != nameof(Greeting))
            throw new RefusedException(ServiceError.WrongVersion, "This game is too old for the server. Get the same version as its host, then try again.");
        if (!_handlers.TryGetValue(name, out var handler))
            throw new RefusedException(ServiceError.InvalidRequest, $"There is no request '{name}'.");
        if (!handler.BeforeSignIn)
            visitor.RequireAccount();
        return handler;
    }

    private ServiceError ErrorOf(Exception fault, Envelope request)
    {
        if (fault is RefusedException refusal)
            return refusal.Error;
        if (fault is FormatException)
            return new ServiceError(ServiceError.InvalidRequest, fault.Message);
        if (fault is SqliteException damage)
        {
            Log($"Request '{request.Name}' failed: {Store.Describe(damage)}");
            // Only the host can repair this, so only somebody who plays alone is told the details.
            return Failure(ServiceError.NotKept, _options.IsAlone
                ? $"Nothing can be saved: {Store.Describe(damage)}"
                : "The server can't save anything just now. Try again later, or tell its host.");
        }
        Log($"Request '{request.Name}' failed: {fault}");
        return Failure(ServiceError.Unknown, "Something went wrong on the server.");

        static ServiceError Failure(int code, string message) => new(code, message, HttpCode: 500, Status: "InternalServerError");
    }

    private void Refuse(Visitor visitor, Envelope request, ServiceError error)
    {
        visitor.Send(new Envelope(request.Number, Envelope.Refused, Records.ToValue(error)).ToBytes());
        if (error.Code != ServiceError.WrongCredentials || ++visitor.Failures < Limits.FailedSignIns)
            return;
        Deliver();
        CutOff(visitor, "Too many wrong passwords.");
    }

    private void CutOff(Visitor visitor, string reason)
    {
        Log($"A client was cut off: {reason}");
        visitor.CutOff();
    }

    private void Leave(Visitor visitor)
    {
        if (!_visitors.Remove(visitor))
            return;
        SignOut(visitor);
        if (--visitor.Household.LineCount == 0)
            _households.Remove(visitor.Address ?? "");
    }

    private void Attempt(Action work)
    {
        try
        {
            work();
            Keep();
        }
        catch (Exception fault)
        {
            Log($"The server's own work failed: {(fault is SqliteException damage ? Store.Describe(damage) : fault.ToString())}");
            Undo();
        }
        Deliver();
    }

    private void Deliver()
    {
        foreach (var visitor in _withMail)
            visitor.Deliver();
        _withMail.Clear();
    }

    private void Release()
    {
        foreach (var worker in _workers)
            worker.Dispose();
        Relay?.Dispose();
        _store.Dispose();
    }

    private sealed record Handler(Func<Visitor, object?, object?> Answer, bool BeforeSignIn);
}
