using Thornmaw.Engine;

namespace Corvane.Bloomet.Context;

/// <summary>What one feature waits for, and who waits for the feature.</summary>
public sealed class DependencyLoader
{
    private readonly List<Promise> promises = [];
    private bool m_load;

    public Promise OnReady { get; private set; } = new("Feature");

    internal void Include(Promise promise)
    {
        if (!promises.Contains(promise))
            promises.Add(promise);
    }

    internal void Exclude(Promise promise) => promises.Remove(promise);

    internal Promise Load()
    {
        var ready = OnReady;
        m_load = true;
        // Two calls of this method share the promise, and the first one to finish resolves it.
        return Promise.All(promises).Then(() => { if (ready.IsPending) ready.Resolve(); }).Catch(error => Log.Exception(error));
    }

    internal void Unload()
    {
        if (!m_load)
            OnReady.Reject(new OperationCanceledException("Feature was Canceled"));
        OnReady = new("Feature");
        m_load = false;
    }
}
