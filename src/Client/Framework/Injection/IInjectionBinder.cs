namespace Vexil.extensions.injector;

/// <summary>Finds or creates the instance that is bound to a type.</summary>
public interface IInstanceProvider
{
    /// <summary>What an injection of this type and name would get now.</summary>
    /// <exception cref="InjectionException">Nothing is bound to it, or it cannot be made.</exception>
    T GetInstance<T>(object? name = null);

    /// <inheritdoc cref="GetInstance{T}"/>
    object? GetInstance(Type type, object? name = null);
}

/// <summary>The bindings of a context, which decide what is injected for each type.</summary>
public interface IInjectionBinder : IInstanceProvider
{
    /// <summary>Creates the instances of bindings, and injects into objects that exist already.</summary>
    Injector Injector { get; }

    /// <summary>Begins a new binding, which takes effect when it gets a value, a name or a kind.</summary>
    InjectionBinding Bind<T>();

    /// <inheritdoc cref="Bind{T}"/>
    InjectionBinding Bind(object key);

    /// <summary>Null if there is none.</summary>
    InjectionBinding? GetBinding<T>(object? name = null);

    /// <inheritdoc cref="GetBinding{T}"/>
    InjectionBinding? GetBinding(object key, object? name = null);

    void Unbind<T>(object? name = null);

    void Unbind(object key, object? name = null);

    /// <summary>The binding that comes before all others when a target of that class is injected.</summary>
    InjectionBinding? GetSupplier(Type type, Type target);

    void Unsupply<T, TTarget>();

    void Unsupply(Type type, Type target);

    /// <summary>Files a binding under one of its keys.</summary>
    void ResolveBinding(InjectionBinding binding, object key);
}

/// <summary>The bindings of one context. What it lacks is looked up among those that all contexts share.</summary>
public interface ICrossContextInjectionBinder : IInjectionBinder
{
    /// <summary>Holds what all contexts share.</summary>
    IInjectionBinder? CrossContextBinder { get; set; }
}
