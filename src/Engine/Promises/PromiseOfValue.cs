using System.Runtime.CompilerServices;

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
        if (IsPending) _value = value;
        Settle(PromiseState.Resolved);
    }

    public Promise Then(Action<T> action, Action<Exception>? rejected = null)
    {
        var next = new Promise(Name);
        Continue(next, () => { action(_value); next.Resolve(); }, Promise.Handled(next, rejected));
        return next;
    }

    public Promise Then(Func<T, Promise> step, Action<Exception>? rejected = null)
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

    [OverloadResolutionPriority(-1)] // or a step that returns a promise would pass for a value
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

    internal void PassTo(Promise<T> next) => EndWith(() => next.Resolve(_value), next.Reject);
}
