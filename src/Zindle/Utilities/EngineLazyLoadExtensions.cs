using System.Diagnostics.CodeAnalysis;
using Thornmaw.Engine;

namespace ZindleTools.Utilities;

/// <summary>
/// Finds components once and keeps them in a field of the caller, who asks by the same call every time. The source is a
/// component or a scene object; a kept component that was destroyed is looked up again.
/// </summary>
public static class EngineLazyLoadExtensions
{
    private static readonly Type EngineComponent = typeof(Component);

    public static T? GetComponent<T>(this EngineObject? source, ref T? cache) where T : class =>
        Find(source, ref cache, static owner => owner.GetComponent<T>());

    public static T? GetComponentInParent<T>(this EngineObject? source, ref T? cache) where T : class =>
        Find(source, ref cache, static owner => owner.GetComponentInParent<T>());

    public static T? GetComponentInChildren<T>(this EngineObject? source, ref T? cache, bool includeDisabled = false)
        where T : class =>
        includeDisabled
            ? Find(source, ref cache, static owner => owner.GetComponentInChildren<T>(includeInactive: true))
            : Find(source, ref cache, static owner => owner.GetComponentInChildren<T>());

    /// <summary>The form for a type that is only known at run time.</summary>
    public static Component? GetComponent(this EngineObject? source, Type? type, ref Component? cache)
    {
        if (OwnerOf(source) is not { } owner || type is null || !EngineComponent.IsAssignableFrom(type))
            return null;
        if (!cache.IsAlive() || !type.IsInstanceOfType(cache))
            cache = owner.GetComponent(type);
        return cache;
    }

    public static T[]? GetComponents<T>(this EngineObject? source, ref T[]? cache) where T : class =>
        FindAll(source, ref cache, static owner => owner.GetComponents<T>());

    public static T[]? GetComponentsInParent<T>(this EngineObject? source, ref T[]? cache) where T : class =>
        FindAll(source, ref cache, static owner =>
        {
            var found = new List<T>();
            for (var node = owner.Transform; node is not null; node = node.Parent)
                node.SceneObject.GetComponents(found);
            return found;
        });

    public static T[]? GetComponentsInChildren<T>(this EngineObject? source, ref T[]? cache, bool includeDisabled = false)
        where T : class =>
        includeDisabled
            ? FindAll(source, ref cache, static owner => owner.GetComponentsInChildren<T>(includeInactive: true))
            : FindAll(source, ref cache, static owner => owner.GetComponentsInChildren<T>());

    public static bool HasComponent<T>(this EngineObject? source, [NotNullWhen(true)] ref T? cache) where T : class
    {
        source.GetComponent(ref cache);
        return cache.IsAlive();
    }

    /// <summary>Finds a <typeparamref name="T"/>, or adds a <typeparamref name="TDefault"/> where there is none.</summary>
    public static T? RequireComponent<T, TDefault>(this EngineObject? source, ref T? cache)
        where T : class where TDefault : Component, T, new()
    {
        if (OwnerOf(source) is not { } owner)
            return null;
        if (!cache.IsAlive())
            cache = owner.GetComponent<T>();
        if (!cache.IsAlive())
            cache = owner.AddComponent<TDefault>();
        return cache;
    }

    public static T? RequireComponent<T>(this EngineObject? source, ref T? cache) where T : Component, new() =>
        source.RequireComponent<T, T>(ref cache);

    public static T? RequireComponent<T>(this Component? source) where T : Component, new()
    {
        T? found = null;
        return source.RequireComponent(ref found);
    }

    /// <summary>The first active one in the open scenes, whichever object this is called on.</summary>
    public static T? FindObjectOfType<T>(this object? anyone, ref T? cache) where T : class =>
        cache.IsAlive() ? cache : cache = Objects.Find<T>();

    /// <summary>The first one that the engine holds, inactive objects and assets included.</summary>
    public static T? Resource<T>(this object? anyone, ref T? cache) where T : class =>
        cache.IsAlive() ? cache : cache = Objects.Held<T>().FirstOrDefault();

    public static T[] Resources<T>(this object? anyone, ref T[]? cache) where T : class => cache ??= [.. Objects.Held<T>()];

    /// <summary>Stores a value that differs from the field's and tells whether it did.</summary>
    public static bool TrySetProperty<T>(this EngineObject owner, ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return false;
        field = value;
        return true;
    }

    private static T? Find<T>(EngineObject? source, ref T? cache, Func<SceneObject, T?> search) where T : class
    {
        if (OwnerOf(source) is not { } owner || !CanBeFound(typeof(T)))
            return null;
        // An interface is kept as long as it is set: its implementer may not be an engine object at all.
        var isCached = typeof(T).IsInterface ? cache is not null : cache.IsAlive();
        if (!isCached)
            cache = search(owner);
        return cache;
    }

    private static T[]? FindAll<T>(EngineObject? source, ref T[]? cache, Func<SceneObject, List<T>> search) where T : class
    {
        if (OwnerOf(source) is not { } owner)
            return null;
        if (!CanBeFound(typeof(T)))
            return cache ??= [];
        if (cache is not { Length: > 0 })
            cache = [.. search(owner)];
        return cache;
    }

    private static bool CanBeFound(Type type) => type.IsInterface || EngineComponent.IsAssignableFrom(type);

    private static SceneObject? OwnerOf(EngineObject? source) => source.OrNothing() switch
    {
        SceneObject owner => owner,
        Component component => component.SceneObject.OrNothing(),
        _ => null,
    };
}
