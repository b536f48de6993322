namespace Vexil.extensions.injector;

/// <summary>Caches what injection has to know of each class, because reflection is slow.</summary>
public static class ReflectionBinder
{
    private static readonly Dictionary<Type, ReflectedClass> Known = [];

    /// <exception cref="ReflectionException">The class is not written for injection; the message says why.</exception>
    public static ReflectedClass Get(Type type) => Known.TryGetValue(type, out var known) ? known : Known[type] = new(type);
}
