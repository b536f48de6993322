using Thornmaw.Engine;

namespace Corvane.Bloomet.Context;

/// <summary>
/// A promise that can be made anew once it is settled. Features can wait for it, and for the context that it belongs to.
/// </summary>
[Storable]
public sealed class ResettablePromise
{
    public bool DependOnContextReady = true;
    public DependencyFeatureData[] stallFeaturesTillReady = [];
    private Promise? m_promise;
    private StandardContext? m_context;
    private string m_promiseName = "";

    /// <summary>The promise of this round, which all continuations are added to.</summary>
    public Promise Promise => m_promise ??= new(m_promiseName);

    public PromiseState CurState => Promise.State;

    public bool IsPending => Promise.IsPending;

    public void SetStandardContext(StandardContext? context, string? name = null)
    {
        Uninstall();
        m_context = context;
        m_promiseName = name ?? "";
        Install();
    }

    /// <summary>Begins a new round; a promise that is still open stays.</summary>
    public void Reset()
    {
        Uninstall();
        if (m_promise is { IsPending: false })
            m_promise = new(m_promiseName);
        Install();
    }

    public Promise WithName(string name)
    {
        m_promiseName = name;
        return m_promise = new(name);
    }

    public Promise Then(Action action, Action<Exception>? rejected = null) => Promise.Then(action, rejected);

    public Promise Then(Func<Promise> step, Action<Exception>? rejected = null) => Promise.Then(step, rejected);

    public Promise<T> Then<T>(Func<Promise<T>> step) => Promise.Then(step);

    public Promise Catch(Action<Exception> rejected) => Promise.Catch(rejected);

    public Promise Finally(Action action) => Promise.Finally(action);

    public void Done(Action? resolved = null, Action<Exception>? rejected = null) => Promise.Done(resolved, rejected);

    public Promise ThenAll(Func<IEnumerable<Promise>> steps) => Promise.ThenAll(steps);

    public Promise ThenSequence(Func<IEnumerable<Func<Promise>>> steps) => Promise.ThenSequence(steps);

    public Promise ThenRace(Func<IEnumerable<Promise>> steps) => Promise.ThenRace(steps);

    public Promise<IReadOnlyList<T>> ThenAll<T>(Func<IEnumerable<Promise<T>>> steps) => Promise.Then(() => Promise<T>.All(steps()));

    public Promise<T> ThenRace<T>(Func<IEnumerable<Promise<T>>> steps) => Promise.Then(() => Promise<T>.Race(steps()));

    private void Install() => ForEachFeature(DependencyService.IncludeDependencyFor);

    private void Uninstall() => ForEachFeature(DependencyService.ExcludeDependencyFor);

    private void ForEachFeature(Action<DependencyFeatureData, Promise> change)
    {
        if (m_context is null)
            return;
        var contextReady = m_context.ContextView.GetComponent<Vexil.extensions.context.IContextView>()?.OnContextReady;
        foreach (var feature in stallFeaturesTillReady)
        {
            if (!feature.IsAlive())
                continue;
            change(feature, Promise);
            if (DependOnContextReady && contextReady is not null)
                change(feature, contextReady);
        }
    }
}

/// <summary>Promises that can be made anew, by name.</summary>
public sealed class ResettablePromiseDictionary : Dictionary<string, ResettablePromise>;

public static class ResettablePromiseExtensions
{
    public static void Resolve(this ResettablePromise? promise) => promise?.Promise.Resolve();

    public static void Reject(this Promise? promise, string message) => promise?.Reject(new InvalidOperationException(message));

    public static void Reject(this ResettablePromise? promise, Exception error) => promise?.Promise.Reject(error);

    public static void Reject(this ResettablePromise? promise, string message) => promise?.Promise.Reject(message);
}
