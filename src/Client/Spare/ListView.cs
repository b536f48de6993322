using Corvane.Bloomet.Context;
using Thornmaw.Engine;
using Thornmaw.Utilities;
using Vexil.extensions.mediation;

namespace Corvane.Window;

/// <summary>Fills a container with copies of templates.</summary>
public sealed class ListView : View
{
    /// <summary>What the copies are put into.</summary>
    public SceneObject? Container;

    private readonly List<SceneObject> _items = [];
    private readonly List<SceneObject> _refItems = [];

    /// <summary>New copies were made; the argument holds all that there are.</summary>
    public event Action<List<SceneObject>>? OnContainerRebuild;

    public void AddToContainer(SceneObject item) => BulkAddToContainer([item]);

    public void BulkAddToContainer(SceneObject template, int count) =>
        BulkAddToContainer([.. Enumerable.Repeat(template, count)]);

    public void BulkAddToContainer(List<SceneObject> items)
    {
        _items.AddRange(items);
        RebuildContainer();
    }

    /// <summary>Makes a copy of every template, beside those that are there.</summary>
    public void RebuildContainer()
    {
        foreach (var template in _items)
            _refItems.Add(PoolController.SpawnInstance(template, Container?.Transform, activate: true));
        OnContainerRebuild?.Invoke(_refItems);
    }

    public void ClearContainer()
    {
        foreach (var item in _refItems)
            PoolController.DespawnInstance(item);
        _refItems.Clear();
        _items.Clear();
    }

    public List<SceneObject> GetItems() => _refItems;
}

public sealed class ListViewMediator : Mediator;

/// <summary>Makes list views known to a context.</summary>
public sealed class ListViewPlugin : ContextPlugin
{
    public override Promise BindComponents(StandardContext context)
    {
        context.MediationBinder!.Bind<ListView>().To<ListViewMediator>();
        return base.BindComponents(context);
    }

    public override void UnbindComponents(StandardContext context) => context.MediationBinder!.Unbind<ListView>();
}
