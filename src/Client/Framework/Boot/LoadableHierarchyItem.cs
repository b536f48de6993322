using Thornmaw;
using Thornmaw.Engine;

namespace Corvane.Bloomet;

/// <summary>The order in which the items below a loaded one are loaded.</summary>
public enum HierarchyLoadingStrategy
{
    /// <summary>Each when the one before has loaded.</summary>
    Sequence,

    /// <summary>All at the same time.</summary>
    Parallel,
}

/// <summary>Base of views, contexts and scene roots: each loads once the item above it in the scene has loaded.</summary>
public abstract class LoadableHierarchyItem : Behaviour, ILoadableHierarchyItem
{
    public LoadType LoadEvent = LoadType.OnEnable;
    public HierarchyLoadingStrategy ChildrenLoadingStrategy;
    private readonly Promise _whenLoaded = new("Loading");
    private Promise? _extendee;
    private bool isScheduledForLoading;

    /// <summary>The hook in which an item asks to be loaded.</summary>
    public enum LoadType
    {
        OnAwake,
        OnEnable,
    }

    /// <summary>Resolves when the item has loaded.</summary>
    public Promise whenLoaded => _whenLoaded;

    public virtual void Preload() { }

    public virtual Promise Load() => PromiseHelper.Resolved;

    public virtual void Loaded()
    {
        if (_whenLoaded.IsPending)
            _whenLoaded.Resolve();
    }

    public virtual void RegisterChild(ILoadable child)
    {
        _extendee ??= _whenLoaded;
        var chain = _extendee.ThenLoad(child);
        chain.CatchAndDone();
        if (ChildrenLoadingStrategy == HierarchyLoadingStrategy.Sequence)
            _extendee = chain;
    }

    protected override void OnCreated()
    {
        if (LoadEvent == LoadType.OnAwake)
            ScheduleForLoading();
    }

    protected override void OnEnabled()
    {
        if (LoadEvent == LoadType.OnEnable)
            ScheduleForLoading();
    }

    private void ScheduleForLoading()
    {
        if (isScheduledForLoading)
            return;
        isScheduledForLoading = true;
        if (Transform.Parent?.SceneObject.GetComponentInParent<IHierarchyLoader>() is { } loader)
            loader.RegisterChild(this);
        else
            Bloomet.RegisterChild(this);
    }
}
