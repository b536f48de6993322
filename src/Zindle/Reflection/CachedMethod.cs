using System.Reflection;

namespace ZindleTools.Utilities;

/// <summary>A method, or the setter of a property, that an event can call by name.</summary>
public sealed class CachedMethod
{
    public readonly Type targetType;
    public readonly Type[] ParameterTypes;
    public readonly MethodInfo method;
    public readonly bool setter;

    /// <summary>For a setter, the name of its property.</summary>
    public readonly string methodName;

    /// <summary>A label for lists: Speed {float}, Play (string, int).</summary>
    public readonly string formattedMethodName;

    public CachedMethod(Type targetType, MethodInfo method, bool setter)
    {
        (this.targetType, this.method, this.setter) = (targetType, method, setter);
        ParameterTypes = Array.ConvertAll(method.GetCachedParameters(), parameter => parameter.ParameterType);
        methodName = method.Name.StartsWith("set_", StringComparison.Ordinal) ? method.Name[4..] : method.Name;
        var parameters = string.Join(", ", ParameterTypes.Select(DisplayName));
        formattedMethodName = setter ? $"{methodName} {{{parameters}}}" : $"{methodName} ({parameters})";
    }

    public object? Invoke(object? target, params object?[] parameters) =>
        CachedInvoker.GetCachedMethod(method).FastInvoke(target, parameters);

    public override string ToString() => methodName;

    private static string DisplayName(Type type) =>
        type == typeof(int) ? "int"
        : type == typeof(float) ? "float"
        : type == typeof(string) ? "string"
        : type == typeof(bool) ? "bool"
        : type.Name;
}
