using Thornmaw.Engine;
using Thornmaw.Utilities;
using ZindleTools.Events;

namespace Thornmaw;

/// <summary>Tells a poolable from files that it was taken into use, or given back.</summary>
public sealed class IPoolableEvent : ZindleEvent<IPoolable>;

/// <summary>Makes an object poolable without code: what happens on both occasions is wired in its template.</summary>
public sealed class PoolableBehaviour : Behaviour, IPoolable
{
    public bool active;
    public IPoolableEvent OnActivated = new();
    public IPoolableEvent OnDeactivated = new();

    public bool IsActive => active;

    public void Activate()
    {
        active = true;
        OnActivated.Invoke(this);
    }

    public void Deactivate()
    {
        active = false;
        OnDeactivated.Invoke(this);
    }
}
