using System.Numerics;
using Thornmaw.Engine;
using ZindleTools.Events;

namespace ZindleTools.API;

/// <summary>Sees a new object before its first hook runs.</summary>
public delegate void OnPreAwake(SceneObject created);

/// <summary>A pool that makes, lends and takes back its own instances.</summary>
public interface IPool
{
    IPoolable Spawn(OnPreAwake? onPreAwake = null);
    IPoolable Spawn(Vector3 position, OnPreAwake? onPreAwake = null);
    IPoolable Spawn(Quaternion rotation, OnPreAwake? onPreAwake = null);
    IPoolable Spawn(SceneObject spawnPoint, OnPreAwake? onPreAwake = null);
    IPoolable Spawn(Transform spawnPoint, OnPreAwake? onPreAwake = null);
    IPoolable Spawn(Vector3 position, Quaternion rotation, OnPreAwake? onPreAwake = null);
    IPoolable Despawn(IPoolable target);
    IPoolable CreateInstance(Vector3 position, Quaternion rotation, OnPreAwake? onPreAwake = null);
    void Destroy(IPoolable target);
    void CleanPool();
}

/// <summary>Something that an <see cref="IPool"/> lends out. Objects of the match use Thornmaw.Utilities.IPoolable.</summary>
public interface IPoolable
{
    IPool Pool { get; set; }
    IPoolableEvent OnActivation { get; }
    IPoolableEvent OnDeactivation { get; }
    bool Active { get; }
    bool CanActivate();
    bool CanDeactivate();
    void Activate();
    void Deactivate();
    void Destroy();
}

public static class IPoolableExtensions
{
    public static bool IsActive(this IPoolable? poolable) => poolable is { Active: true };
}
