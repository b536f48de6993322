using System.Reflection;

namespace ZindleTools.Utilities;

public interface ICachedReflectionGetter<in T>
{
    object? CachedGet(T instance);
}

public interface ICachedReflectionSetter<in T>
{
    void CachedSet(T instance, object? value);
}

/// <summary>
/// Keeps typed access to the properties of one class, private ones included. A missing property or accessor reads as null and
/// ignores writing.
/// </summary>
public static class CachedInvoker<T> where T : class
{
    private static readonly Dictionary<string, ICachedReflectionGetter<T>> cachedGetters = [];
    private static readonly Dictionary<string, ICachedReflectionSetter<T>> cachedSetters = [];

    public static ICachedReflectionGetter<T> GetCachedGetter(string propertyName)
    {
        if (cachedGetters.TryGetValue(propertyName, out var known))
            return known;
        var property = Find(propertyName);
        return cachedGetters[propertyName] = Make<ICachedReflectionGetter<T>>(
            typeof(CachedGetter<,>), typeof(Func<,>), property, property?.GetGetMethod(nonPublic: true));
    }

    public static ICachedReflectionSetter<T> GetCachedSetter(string propertyName)
    {
        if (cachedSetters.TryGetValue(propertyName, out var known))
            return known;
        var property = Find(propertyName);
        return cachedSetters[propertyName] = Make<ICachedReflectionSetter<T>>(
            typeof(CachedSetter<,>), typeof(Action<,>), property, property?.GetSetMethod(nonPublic: true));
    }

    private static PropertyInfo? Find(string name) =>
        typeof(T).GetProperty(name, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic);

    private static TAccess Make<TAccess>(Type access, Type callback, PropertyInfo? property, MethodInfo? accessor)
    {
        Type[] types = [typeof(T), property?.PropertyType ?? typeof(object)];
        return (TAccess)Activator.CreateInstance(
            access.MakeGenericType(types), accessor?.CreateDelegate(callback.MakeGenericType(types)))!;
    }
}

public sealed class CachedGetter<TType, TResult>(Func<TType, TResult>? getter) : ICachedReflectionGetter<TType>
{
    public object? CachedGet(TType instance) => getter is null ? null : getter(instance);
}

public sealed class CachedSetter<TType, TValue>(Action<TType, TValue>? setter) : ICachedReflectionSetter<TType>
{
    public void CachedSet(TType instance, object? value) => setter?.Invoke(instance, value is null ? default! : (TValue)value);
}
