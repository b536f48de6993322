namespace Thornmaw.Engine;

/// <summary>
/// Settles once and runs its continuations inside the settling call, in the order in which they were added; a
/// continuation added later runs at once.
/// </summary>
public abstract class PromiseBase
{
    private List<Action>? _continuations;

    public string Name { get; private protected set; } = "";

    public PromiseState State { get; private set; }

    public bool IsPending => State == PromiseState.Pending;

    /// <summary>Why the promise was rejected.</summary>
    public Exception? Error { get; private set; }

    public void Reject(Exception error)
    {
        if (IsPending)
            Error = error;
        Settle(PromiseState.Rejected);
    }

    private protected void Settle(PromiseState state)
    {
        if (State != PromiseState.Pending)
            throw new InvalidOperationException($"Promise '{Name}' is already {State}: it settles only once.");
        State = state;
        var continuations = _continuations;
        _continuations = null;
        if (continuations is null)
            return;
        foreach (var continuation in continuations)
            continuation();
    }

    /// <summary>Runs when the promise is settled, either way.</summary>
    private protected void WhenSettled(Action continuation)
    {
        if (IsPending)
            (_continuations ??= []).Add(continuation);
        else
            continuation();
    }

    /// <summary>
    /// Settles <paramref name="next"/> by what happens here: <paramref name="resolved"/> runs on success,
    /// <paramref name="rejected"/> on failure (without one, the failure is handed on). Whatever a handler throws rejects.
    /// </summary>
    private protected void Continue(PromiseBase next, Action resolved, Action<Exception>? rejected) => WhenSettled(() =>
    {
        if (State == PromiseState.Rejected && rejected is null)
        {
            next.Reject(Error!);
            return;
        }
        try
        {
            if (State == PromiseState.Resolved)
                resolved();
            else
                rejected!(Error!);
        }
        catch (Exception exception) when (next.IsPending)
        {
            next.Reject(exception);
        }
    });

    private protected void EndWith(Action? resolved, Action<Exception>? rejected) => WhenSettled(() =>
    {
        try
        {
            if (State == PromiseState.Resolved)
                resolved?.Invoke();
            else if (rejected is not null)
                rejected(Error!);
            else
                Log.Exception(Error!);
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
        }
    });
}
