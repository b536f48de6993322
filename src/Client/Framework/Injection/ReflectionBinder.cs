namespace Vexil.extensions.injector;

/// <summary>Knows for each class what injection has to do with it. Looking that up takes a while, so it happens once.</summary>
public static class ReflectionBinder
{
    private static readonly Dictionary<Type, ReflectedClass> Known = [];

    /// <exception cref="ReflectionException">The class is not written for injection; the message says why.</exception>
    public static ReflectedClass Get(Type type) => Known.TryGetValue(type, out var known) ? known : Known[type] = new(type);
}
