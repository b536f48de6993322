using System.Reflection;

namespace ZindleTools.Utilities;

/// <summary>Asks the run-time type information about each type, property and method once and remembers the answer.</summary>
public static class ZindleReflectionExtensions
{
    private const BindingFlags Everything = BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public;

    private static readonly Dictionary<Type, List<CachedMethod>> MethodMapping = [];
    private static readonly Dictionary<Type, MethodInfo[]> MethodCache = [];
    private static readonly Dictionary<Type, PropertyInfo[]> PropertyCache = [];
    private static readonly Dictionary<PropertyInfo, MethodInfo?> GetterCache = [];
    private static readonly Dictionary<PropertyInfo, MethodInfo?> SetterCache = [];
    private static readonly Dictionary<MethodInfo, ParameterInfo[]> MethodParamCache = [];

    /// <summary>
    /// What events can call on a type: its property setters, then its methods without a result. Where two members fit
    /// equally well, the order of this list decides.
    /// </summary>
    public static List<CachedMethod> GetCachedMethodsForType(this Type type) => Look(MethodMapping, type, static type =>
    [
        .. type.GetCachedProperties()
            .Where(property => !IsObsolete(property) && property.GetCachedSetter() is not null)
            .Select(property => new CachedMethod(type, property.GetCachedSetter()!, setter: true)),
        .. type.GetCachedMethods()
            .Where(method => !method.IsSpecialName && !IsObsolete(method) && method.ReturnType == typeof(void))
            .Select(method => new CachedMethod(type, method, setter: false)),
    ]);

    public static MethodInfo[] GetCachedMethods(this Type type) =>
        Look(MethodCache, type, static type => type.GetMethods(Everything));

    public static PropertyInfo[] GetCachedProperties(this Type type) =>
        Look(PropertyCache, type, static type => type.GetProperties(Everything));

    public static MethodInfo? GetCachedGetter(this PropertyInfo property) =>
        Look(GetterCache, property, static property => property.GetGetMethod());

    public static MethodInfo? GetCachedSetter(this PropertyInfo property) =>
        Look(SetterCache, property, static property => property.GetSetMethod());

    public static ParameterInfo[] GetCachedParameters(this MethodInfo method) =>
        Look(MethodParamCache, method, static method => method.GetParameters());

    public static Delegate CreateDelegate(this MethodInfo method, Type callbackType, object? instance) =>
        Delegate.CreateDelegate(callbackType, instance, method);

    public static object? GetValueFast<T>(this PropertyInfo? property, T instance) where T : class
    {
        ArgumentNullException.ThrowIfNull(instance);
        return property is null ? null : CachedInvoker<T>.GetCachedGetter(property.Name).CachedGet(instance);
    }

    /// <summary>For an instance whose class is only known at run time.</summary>
    public static object? GetValueFast(this PropertyInfo? property, object instance)
    {
        ArgumentNullException.ThrowIfNull(instance);
        return property?.GetGetMethod(nonPublic: true) is { } getter ? CachedInvoker.GetCachedMethod(getter).FastInvoke(instance) : null;
    }

    private static TValue Look<TKey, TValue>(Dictionary<TKey, TValue> cache, TKey key, Func<TKey, TValue> find) where TKey : notnull =>
        cache.TryGetValue(key, out var known) ? known : cache[key] = find(key);

    private static bool IsObsolete(MemberInfo member) => Attribute.IsDefined(member, typeof(ObsoleteAttribute), inherit: true);
}
