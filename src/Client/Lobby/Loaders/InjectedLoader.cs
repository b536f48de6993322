using Thornmaw.Engine;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>A loader that needs services: what it is given before it has them is drawn, in order, when they arrive.</summary>
public abstract class InjectedLoader : View
{
    private readonly Promise _injected = new("Services of a loader");

    protected override void OnInjected()
    {
        if (_injected.IsPending)
            _injected.Resolve();
    }

    /// <param name="isShown">When true, activates the loader first: a view that has never been active gets no services.</param>
    protected void WhenInjected(Action load, bool isShown)
    {
        if (isShown && _injected.IsPending)
            SceneObject.SetActive(true);
        _injected.Then(load).Done(null, failure => Log.Exception(failure, this));
    }
}
