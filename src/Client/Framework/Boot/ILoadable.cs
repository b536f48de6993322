using Thornmaw;
using Thornmaw.Engine;

namespace Corvane.Bloomet;

/// <summary>Something that loads in three steps, called in this order.</summary>
public interface ILoadable
{
    void Preload();

    Promise Load();

    void Loaded();
}

internal static class Loading
{
    /// <summary>Takes an item through its three steps when the promise resolves. An item destroyed by then is skipped.</summary>
    public static Promise ThenLoad(this Promise promise, ILoadable item) => promise.Then(() =>
    {
        if (!item.IsAlive())
            return PromiseHelper.Resolved;
        item.Preload();
        return item.Load().Then(item.Loaded);
    });
}

/// <summary>Loads the items below it once it has loaded itself.</summary>
public interface IHierarchyLoader
{
    void RegisterChild(ILoadable child);
}

/// <summary>Something in a scene that loads, and then loads what stands below it.</summary>
public interface ILoadableHierarchyItem : ILoadable, IHierarchyLoader;

/// <summary>A part of the program that loads before any screen.</summary>
public interface IBloometPlugin : ILoadable
{
    bool PluginEnabled { get; }
}

/// <summary>The root of a scene that has something to finish before the scene is unloaded.</summary>
public interface IUnloadable
{
    Promise Unload();

    void Unloaded();
}

/// <summary>The root of a scene that accepts a configuration from the code that opens the scene.</summary>
public interface IConfigurable
{
    Promise Configure(object? configuration);
}
