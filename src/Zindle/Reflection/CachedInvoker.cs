using System.Reflection;

namespace ZindleTools.Utilities;

/// <summary>Calls one method with values that are only known at run time.</summary>
public interface ICachedReflectionMethod
{
    object? FastInvoke(object? target, params object?[] parameters);
}

/// <summary>Keeps a ready-made call for every method that was asked for.</summary>
public static class CachedInvoker
{
    private static readonly Dictionary<MethodInfo, ICachedReflectionMethod> cachedMethods = [];

    public static ICachedReflectionMethod GetCachedMethod(MethodInfo method) =>
        cachedMethods.TryGetValue(method, out var known) ? known : cachedMethods[method] = new CacheMethod(method);
}

public sealed class CacheMethod(MethodInfo method) : ICachedReflectionMethod
{
    private MethodInvoker? _cachedMethod;

    public object? FastInvoke(object? target, params object?[] parameters) =>
        (_cachedMethod ??= MethodInvoker.Create(method)).Invoke(method.IsStatic ? null : target, parameters.AsSpan());
}
