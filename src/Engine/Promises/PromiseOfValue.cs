namespace Thornmaw.Engine;

/// <summary>A promise that brings a value.</summary>
public sealed class Promise<T> : PromiseBase
{
    private T _value = default!;

    public Promise(string name = "") => Name = name;

    /// <summary>What the promise resolved with.</summary>
    public T Value => State == PromiseState.Resolved
        ? _value
        : throw new InvalidOperationException($"Promise '{Name}' has no value: it is {State}.");

    public static Promise<T> Resolved(T value)
    {
        var promise = new Promise<T>();
        promise.Resolve(value);
        return promise;
    }

    public static Promise<T> Rejected(Exception error)
    {
        var promise = new Promise<T>();
        promise.Reject(error);
        return promise;
    }

    public void Resolve(T value)
    {
        if (IsPending)
            _value = value;
        Settle(PromiseState.Resolved);
    }

    public Promise Then(Action<T> action) => Then(action, null);

    public Promise Then(Func<T, Promise> step) => Then(step, null);

    public Promise Then(Action<T> action, Action<Exception>? rejected)
    {
        var next = new Promise(Name);
        Continue(next, () => { action(_value); next.Resolve(); }, Promise.Handled(next, rejected));
        return next;
    }

    public Promise Then(Func<T, Promise> step, Action<Exception>? rejected)
    {
        var next = new Promise(Name);
        Continue(next, () => step(_value).PassTo(next), Promise.Handled(next, rejected));
        return next;
    }

    public Promise<TNext> Then<TNext>(Func<T, Promise<TNext>> step)
    {
        var next = new Promise<TNext>(Name);
        Continue(next, () => step(_value).PassTo(next), null);
        return next;
    }

    public Promise<TNext> Then<TNext>(Func<T, TNext> convert)
    {
        var next = new Promise<TNext>(Name);
        Continue(next, () => next.Resolve(convert(_value)), null);
        return next;
    }

    /// <summary>Handles a failure; the returned promise resolves either way.</summary>
    public Promise Catch(Action<Exception> rejected)
    {
        var next = new Promise(Name);
        Continue(next, next.Resolve, Promise.Handled(next, rejected));
        return next;
    }

    public Promise<T> Finally(Action action)
    {
        var next = new Promise<T>(Name);
        Continue(next, () => { action(); next.Resolve(_value); }, error => { action(); next.Reject(error); });
        return next;
    }

    /// <summary>Ends a chain; a failure that nobody handled is logged.</summary>
    public void Done(Action<T>? resolved = null, Action<Exception>? rejected = null) =>
        EndWith(() => resolved?.Invoke(_value), rejected);

    /// <summary>Brings the values in the order of the promises; rejects with the first failure.</summary>
    public static Promise<IReadOnlyList<T>> All(params IEnumerable<Promise<T>> promises)
    {
        var all = promises.ToArray();
        return Promise.All(all.Select(promise => promise.Then(static _ => { })))
            .Then(() => (IReadOnlyList<T>)[.. all.Select(promise => promise.Value)]);
    }

    /// <summary>Settles as the first of the promises does.</summary>
    public static Promise<T> Race(params IEnumerable<Promise<T>> promises)
    {
        var next = new Promise<T>();
        foreach (var promise in promises)
            promise.Done(
                value => { if (next.IsPending) next.Resolve(value); },
                error => { if (next.IsPending) next.Reject(error); });
        return next;
    }

    public Promise<IReadOnlyList<TNext>> ThenAll<TNext>(Func<T, IEnumerable<Promise<TNext>>> steps) =>
        Then(value => Promise<TNext>.All(steps(value)));

    internal void PassTo(Promise<T> next) => EndWith(() => next.Resolve(_value), next.Reject);
}
