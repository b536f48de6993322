using Thornmaw.Engine;

namespace Thornmaw;

/// <summary>Ends chains of promises, and offers two that are settled already.</summary>
public static class PromiseHelper
{
    public static Promise Resolved { get; } = Promise.Resolved();

    public static Promise Rejected { get; } = Promise.Rejected(new InvalidOperationException("The operation was refused."));

    /// <summary>Ends the chain and logs its failure.</summary>
    public static void CatchAndDone(this Promise promise) => promise.Done();

    /// <summary>The action runs on success only.</summary>
    public static void CatchAndDone(this Promise promise, Action action) => promise.Done(action);

    public static void CatchAndDone<T>(this Promise<T> promise) => promise.Done();

    public static void CatchAndDone<T>(this Promise<T> promise, Action<T> action) => promise.Done(action);

    /// <summary>The same promise without its value.</summary>
    public static Promise Demphen<T>(this Promise<T> promise) => promise.Then(static _ => { });
}
