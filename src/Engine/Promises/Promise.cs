namespace Thornmaw.Engine;

/// <summary>An operation that ends once, in success or failure. Everything asynchronous in the client returns one.</summary>
public sealed class Promise : PromiseBase
{
    public Promise(string name = "") => Name = name;

    public static Promise Resolved()
    {
        var promise = new Promise();
        promise.Resolve();
        return promise;
    }

    public static Promise Rejected(Exception error)
    {
        var promise = new Promise();
        promise.Reject(error);
        return promise;
    }

    public void Resolve() => Settle(PromiseState.Resolved);

    // Overloads, not optional parameters: with those, the compiler would take a step's promise for a plain value.
    public Promise Then(Action action) => Then(action, null);

    public Promise Then(Func<Promise> step) => Then(step, null);

    public Promise Then(Action action, Action<Exception>? rejected)
    {
        var next = new Promise(Name);
        Continue(next, () => { action(); next.Resolve(); }, Handled(next, rejected));
        return next;
    }

    public Promise Then(Func<Promise> step, Action<Exception>? rejected)
    {
        var next = new Promise(Name);
        Continue(next, () => step().PassTo(next), Handled(next, rejected));
        return next;
    }

    public Promise<T> Then<T>(Func<Promise<T>> step)
    {
        var next = new Promise<T>(Name);
        Continue(next, () => step().PassTo(next), null);
        return next;
    }

    public Promise<T> Then<T>(Func<T> convert)
    {
        var next = new Promise<T>(Name);
        Continue(next, () => next.Resolve(convert()), null);
        return next;
    }

    /// <summary>Handles a failure; the returned promise then resolves.</summary>
    public Promise Catch(Action<Exception> rejected)
    {
        var next = new Promise(Name);
        Continue(next, next.Resolve, Handled(next, rejected));
        return next;
    }

    /// <summary>Runs either way and hands the outcome on.</summary>
    public Promise Finally(Action action)
    {
        var next = new Promise(Name);
        Continue(next, () => { action(); next.Resolve(); }, error => { action(); next.Reject(error); });
        return next;
    }

    /// <summary>Ends a chain; a failure that nobody handled is logged.</summary>
    public void Done(Action? resolved = null, Action<Exception>? rejected = null) => EndWith(resolved, rejected);

    /// <summary>Starts all steps at once; resolves when all have, rejects with the first failure.</summary>
    public Promise ThenAll(Func<IEnumerable<Promise>> steps) => Then(() => All(steps()));

    /// <summary>Starts each step when the one before has resolved.</summary>
    public Promise ThenSequence(Func<IEnumerable<Func<Promise>>> steps) => Then(() => Sequence(steps()));

    /// <summary>Settles as the first of the steps does.</summary>
    public Promise ThenRace(Func<IEnumerable<Promise>> steps) => Then(() => Race(steps()));

    public static Promise All(params IEnumerable<Promise> promises)
    {
        var all = promises.ToArray();
        var next = new Promise();
        var open = all.Length;
        if (open == 0)
            next.Resolve();
        foreach (var promise in all)
            promise.Done(
                () => { if (--open == 0 && next.IsPending) next.Resolve(); },
                error => { if (next.IsPending) next.Reject(error); });
        return next;
    }

    public static Promise Race(params IEnumerable<Promise> promises)
    {
        var next = new Promise();
        foreach (var promise in promises)
            promise.Done(
                () => { if (next.IsPending) next.Resolve(); },
                error => { if (next.IsPending) next.Reject(error); });
        return next;
    }

    public static Promise Sequence(params IEnumerable<Func<Promise>> steps)
    {
        var chain = Resolved();
        foreach (var step in steps)
            chain = chain.Then(step);
        return chain;
    }

    internal void PassTo(Promise next) => EndWith(next.Resolve, next.Reject);

    internal static Action<Exception>? Handled(Promise next, Action<Exception>? rejected) =>
        rejected is null ? null : error => { rejected(error); next.Resolve(); };
}
