using Vexil.framework;

namespace Vexil.extensions.injector;

public enum InjectionBindingType
{
    /// <summary>A new instance for each injection.</summary>
    DEFAULT,

    /// <summary>One instance, created for the first injection.</summary>
    SINGLETON,

    /// <summary>An object that exists already.</summary>
    VALUE,
}

/// <summary>Decides what is injected for a type.</summary>
public sealed class InjectionBinding() : Binding<InjectionBinding>(BindingConstraintType.MANY, BindingConstraintType.ONE)
{
    private readonly SemiBinding supplyList = new(BindingConstraintType.MANY);

    public InjectionBindingType Type { get; private set; }

    /// <summary>Whether the value's own properties still have to be injected when it is handed out.</summary>
    public bool NeedsInjection { get; private set; } = true;

    /// <summary>Shared by all contexts.</summary>
    public bool IsCrossContext { get; private set; }

    /// <summary>The classes that get this binding before any other when they are injected.</summary>
    public IEnumerable<Type> SuppliedTypes => supplyList.All.Cast<Type>();

    internal Action<InjectionBinding, Type>? Supplier { get; set; }

    public InjectionBinding ToSingleton()
    {
        // A binding to an existing object always yields that one object.
        if (Type != InjectionBindingType.VALUE)
            Type = InjectionBindingType.SINGLETON;
        return Register();
    }

    /// <exception cref="InjectionException">The object is not of the bound type.</exception>
    public InjectionBinding ToValue(object? value)
    {
        foreach (var key in Keys)
            if (value is not null && key is Type type && !type.IsInstanceOfType(value))
                throw new InjectionException(InjectionExceptionType.ILLEGAL_BINDING_VALUE,
                    "Injection cannot bind a value that does not extend or implement the binding type.");
        Type = InjectionBindingType.VALUE;
        return To(value);
    }

    public InjectionBinding CrossContext()
    {
        IsCrossContext = true;
        return Register();
    }

    public InjectionBinding ToInject(bool value)
    {
        NeedsInjection = value;
        return this;
    }

    public InjectionBinding WithNoInjection() => ToInject(false);

    public InjectionBinding SupplyTo<T>() => SupplyTo(typeof(T));

    /// <summary>Puts this binding before all others when objects of that class are injected.</summary>
    public InjectionBinding SupplyTo(Type target)
    {
        supplyList.Add(target);
        Supplier?.Invoke(this, target);
        return this;
    }

    internal void StopSupplying(Type target) => supplyList.Remove(target);

    /// <summary>Keeps the instance of a singleton for later injections.</summary>
    internal void Keep(object instance) => Replace(instance);
}
