namespace Vexil.extensions.injector;

/// <summary>Gives what is bound to a type.</summary>
public interface IInstanceProvider
{
    /// <summary>What an injection of this type and name would get now.</summary>
    /// <exception cref="InjectionException">Nothing is bound to it, or it cannot be made.</exception>
    T GetInstance<T>(object? name = null);

    /// <inheritdoc cref="GetInstance{T}"/>
    object? GetInstance(Type type, object? name = null);
}

/// <summary>The bindings of a context: what everybody gets who asks for a type.</summary>
public interface IInjectionBinder : IInstanceProvider
{
    /// <summary>Makes instances of bindings, and fills objects that exist.</summary>
    Injector Injector { get; }

    /// <summary>A new binding; it counts from the moment at which it gets a value, a name or a kind.</summary>
    InjectionBinding Bind<T>();

    /// <inheritdoc cref="Bind{T}"/>
    InjectionBinding Bind(object key);

    /// <summary>Nothing when there is none.</summary>
    InjectionBinding? GetBinding<T>(object? name = null);

    /// <inheritdoc cref="GetBinding{T}"/>
    InjectionBinding? GetBinding(object key, object? name = null);

    void Unbind<T>(object? name = null);

    void Unbind(object key, object? name = null);

    /// <summary>The binding that serves only targets of that type.</summary>
    InjectionBinding? GetSupplier(Type type, Type target);

    void Unsupply<T, TTarget>();

    void Unsupply(Type type, Type target);

    /// <summary>Files a binding under one of its keys.</summary>
    void ResolveBinding(InjectionBinding binding, object key);
}

/// <summary>Bindings of one context, with those that all contexts share behind them.</summary>
public interface ICrossContextInjectionBinder : IInjectionBinder
{
    /// <summary>Holds what all contexts share.</summary>
    IInjectionBinder? CrossContextBinder { get; set; }
}
