using System.Collections;
using System.Reflection;

namespace ZindleTools.Utilities;

/// <summary>Questions about types that read like sentences; an absent type is nothing and derives from nothing.</summary>
public static class ReflectionExtensions
{
    /// <summary>A class is itself, its bases and its interfaces.</summary>
    public static bool Is(this Type? type, Type? baseType) => type is not null && baseType is not null && baseType.IsAssignableFrom(type);

    public static bool Is<T>(this Type? type) => type.Is(typeof(T));

    public static bool DerivesFrom(this Type? type, Type? baseType) =>
        type is not null && baseType is not null && type.IsSubclassOf(baseType);

    public static bool DerivesFrom<T>(this Type? type) => type.DerivesFrom(typeof(T));

    public static bool Implements(this Type? type, Type? contract) => contract is { IsInterface: true } && type.Is(contract);

    public static bool Implements<T>(this Type? type) => type.Implements(typeof(T));

    /// <summary>Steps from a class up to its base <paramref name="target"/>; -1 when that is not above it, or an interface.</summary>
    public static int GetAbstractionDepth(this Type? type, Type? target)
    {
        var depth = 0;
        for (; type is not null && type != target; type = type.BaseType)
            depth++;
        return type is null ? -1 : depth;
    }

    /// <summary>Walks fields by name, such as "items.Array.data[1].name". Nothing where the path leads nowhere.</summary>
    public static object? GetFieldFromPath(this object? source, string propertyPath)
    {
        if (string.IsNullOrEmpty(propertyPath))
            throw new ArgumentException("propertyPath is null or empty", nameof(propertyPath));
        var segments = propertyPath.Split('.');
        for (var i = 0; i < segments.Length && source is not null; i++)
            source = segments[i] == "Array" ? Element(source, ++i < segments.Length ? segments[i] : "") : Field(source, segments[i]);
        return source;
    }

    private static object? Element(object list, string segment) =>
        list is IEnumerable elements && segment.Split('[', ']') is [_, var number, ..] && int.TryParse(number, out var index)
            ? elements.ElementAtOrDefault(index)
            : null;

    private static object? Field(object owner, string name)
    {
        const BindingFlags own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        for (var type = owner.GetType(); type is not null; type = type.BaseType)
            if (type.GetField(name, own) is { } field)
                return field.GetValue(owner);
        return null;
    }
}
