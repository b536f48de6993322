using Thornmaw;
using Thornmaw.Engine;

namespace Corvane.Bloomet.Context;

/// <summary>Stands for a feature of the game that must wait for others. It has no data: the asset itself is the key.</summary>
public sealed class DependencyFeatureData : DataAsset;

/// <summary>Holds features back until everything that they depend on is there.</summary>
public static class DependencyService
{
    private static readonly Dictionary<DependencyFeatureData, DependencyLoader> dependencies = [];

    static DependencyService() => GameLoop.WasReset += ClearAllFeatures;

    public static void IncludeDependencyFor(DependencyFeatureData? feature, Promise promise)
    {
        if (!feature.IsAlive())
            return;
        if (!dependencies.TryGetValue(feature, out var loader))
            dependencies[feature] = loader = new();
        loader.Include(promise);
    }

    public static void ExcludeDependencyFor(DependencyFeatureData? feature, Promise promise) => LoaderOf(feature)?.Exclude(promise);

    /// <summary>Resolves when the feature has been loaded; at once for one that depends on nothing.</summary>
    public static Promise WaitFor(DependencyFeatureData? feature) => LoaderOf(feature)?.OnReady ?? PromiseHelper.Resolved;

    /// <summary>Waits for everything that the feature depends on, then resolves the promises of those who wait for it.</summary>
    public static Promise LoadFeature(DependencyFeatureData? feature) => LoaderOf(feature)?.Load() ?? PromiseHelper.Resolved;

    /// <summary>Lets the feature be loaded anew. Those who wait for it are rejected, unless its loading has begun.</summary>
    public static void UnloadFeature(DependencyFeatureData? feature) => LoaderOf(feature)?.Unload();

    public static void ClearFeature(DependencyFeatureData feature) => dependencies.Remove(feature);

    public static void ClearAllFeatures() => dependencies.Clear();

    private static DependencyLoader? LoaderOf(DependencyFeatureData? feature) =>
        feature.IsAlive() ? dependencies.GetValueOrDefault(feature) : null;
}
