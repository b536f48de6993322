using System.Collections.Concurrent;

namespace Thornmaw.Services;

/// <summary>
/// The server itself, whether it runs inside a player's program or alone for many. One thread handles one request after
/// another, so that nothing in here ever happens at the same time; only match input goes past it.
/// </summary>
public sealed class ServiceCore : IDisposable
{
    private static readonly TimeSpan TickLength = TimeSpan.FromMilliseconds(50);

    private readonly BlockingCollection<Action> _work = [];
    private readonly Dictionary<string, Handler> _handlers = [];
    private readonly HashSet<Visitor> _visitors = [];
    private readonly List<Visitor> _withMail = [];
    private readonly List<Action> _ticks = [];
    private readonly List<Action<Visitor>> _farewells = [];
    private readonly ServiceOptions _options;
    private readonly Store _store;
    private readonly DatabaseServer _database;
    private readonly Thread _thread;
    private bool _disposed;

    public ServiceCore(ServiceOptions options)
    {
        _options = options;
        _store = new Store(options.StorePath);
        _database = new DatabaseServer(this, _store);
        var accounts = new AccountServer(this, _store, _database, options);
        Relay = new RelayServer(this, options);
        _ = new Matcher(this, _database, options);
        _store.Commit();
        accounts.Start();
        _thread = new Thread(Run) { Name = "Services", IsBackground = true };
        _thread.Start();
    }

    internal RelayServer Relay { get; }

    internal TimeProvider Time => _options.Time;

    /// <summary>Clients that are connected and signed in.</summary>
    internal int SignedIn => _visitors.Count(visitor => visitor.AccountId is not null);

    /// <summary>Serves a client until its channel closes.</summary>
    public void Accept(IChannel channel)
    {
        var visitor = new Visitor(channel, Time, _withMail);
        channel.Received = message =>
        {
            if (message is [InputRelay.Mark, ..])
                InputRelay.Receive(visitor, message);
            else
                Post(() => Receive(visitor, message));
        };
        channel.Closed = () => Post(() => Leave(visitor));
        Post(() => _visitors.Add(visitor));
    }

    /// <summary>Finishes what has arrived, keeps it and stops.</summary>
    public void Dispose()
    {
        if (_disposed)
            return;
        _disposed = true;
        _work.CompleteAdding();
        _thread.Join();
        Relay.Dispose();
        _store.Dispose();
        _work.Dispose();
    }

    /// <summary>Runs on the server's thread, in order.</summary>
    internal void Post(Action work)
    {
        try
        {
            _work.Add(work);
        }
        catch (InvalidOperationException)
        {
            // The server is stopping; whoever asks now gets no answer, as with any server that has gone.
        }
    }

    /// <summary>Answers a kind of request. The handler returns the answer or throws a <see cref="RefusedException"/>.</summary>
    internal void Handle(string name, Func<Visitor, object?, object?> answer, bool beforeSignIn = false) =>
        _handlers.Add(name, new Handler(answer, beforeSignIn));

    /// <summary>Calls the action some twenty times a second.</summary>
    internal void OnTick(Action action) => _ticks.Add(action);

    /// <summary>Takes back what the request at hand has changed so far; the request itself goes on.</summary>
    internal void Undo()
    {
        _store.Rollback();
        _database.Forget();
    }

    internal void OnLeave(Action<Visitor> action) => _farewells.Add(action);

    private void Run()
    {
        var lastTick = Time.GetTimestamp();
        while (!_work.IsCompleted)
        {
            if (_work.TryTake(out var work, TickLength))
                Attempt(work);
            if (Time.GetElapsedTime(lastTick) < TickLength)
                continue;
            lastTick = Time.GetTimestamp();
            foreach (var tick in _ticks)
                Attempt(tick);
        }
        // A program that ends takes leave for everybody.
        foreach (var visitor in _visitors.ToArray())
            Leave(visitor);
    }

    private void Receive(Visitor visitor, byte[] message)
    {
        if (!_visitors.Contains(visitor))
            return;
        Envelope request;
        try
        {
            if (!visitor.MayTalk())
                throw new WireFormatException("Too many messages.");
            request = Envelope.FromBytes(message);
        }
        catch (WireFormatException fault)
        {
            _options.Log($"A client was cut off: {fault.Message}");
            visitor.Close();
            return;
        }
        Answer(visitor, request);
    }

    private void Answer(Visitor visitor, Envelope request)
    {
        ServiceError error;
        try
        {
            if (!_handlers.TryGetValue(request.Name, out var handler))
                throw new RefusedException(ServiceError.InvalidRequest, $"There is no request '{request.Name}'.");
            if (!handler.BeforeSignIn)
                visitor.RequireAccount();
            var answer = handler.Answer(visitor, request.Body);
            Keep();
            if (request.Number > 0)
                visitor.Answer(request.Number, request.Name, answer);
            return;
        }
        catch (RefusedException refusal)
        {
            error = refusal.Error;
        }
        catch (FormatException fault)
        {
            error = new ServiceError(ServiceError.InvalidRequest, fault.Message);
        }
        catch (Exception fault)
        {
            _options.Log($"Request '{request.Name}' failed: {fault}");
            error = new ServiceError(ServiceError.Unknown, "Something went wrong on the server.", HttpCode: 500, Status: "InternalServerError");
        }
        Forget();
        visitor.Answer(request.Number, Envelope.Refused, error.ToValue());
        if (error.Code == ServiceError.WrongCredentials && ++visitor.Failures >= Limits.FailedSignIns)
            visitor.Close();
    }

    private void Leave(Visitor visitor)
    {
        if (!_visitors.Remove(visitor))
            return;
        foreach (var farewell in _farewells)
            Attempt(() => farewell(visitor));
        Deliver();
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
            _options.Log($"The server's own work failed: {fault}");
            Forget();
        }
        Deliver();
    }

    private void Keep()
    {
        _store.Commit();
        _database.Keep();
    }

    private void Forget()
    {
        Undo();
        foreach (var visitor in _withMail)
            visitor.DropMail();
        _withMail.Clear();
    }

    private void Deliver()
    {
        foreach (var visitor in _withMail)
            visitor.Deliver();
        _withMail.Clear();
    }

    private sealed record Handler(Func<Visitor, object?, object?> Answer, bool BeforeSignIn);
}
