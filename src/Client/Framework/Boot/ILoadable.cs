using Thornmaw;
using Thornmaw.Engine;

namespace Corvane.Bloomet;

/// <summary>Comes to life in three steps, in this order.</summary>
public interface ILoadable
{
    void Preload();

    Promise Load();

    void Loaded();
}

internal static class Loading
{
    /// <summary>Takes an item through its three steps when the promise resolves. One that is gone by then holds up nobody.</summary>
    public static Promise ThenLoad(this Promise promise, ILoadable item) => promise.Then(() =>
    {
        if (!item.IsAlive())
            return PromiseHelper.Resolved;
        item.Preload();
        return item.Load().Then(item.Loaded);
    });
}

/// <summary>Loads others when it has loaded itself.</summary>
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

/// <summary>The root of a scene that takes what whoever opens the scene hands over.</summary>
public interface IConfigurable
{
    Promise Configure(object? configuration);
}
