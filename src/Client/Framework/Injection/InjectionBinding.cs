using Vexil.framework;

namespace Vexil.extensions.injector;

public enum InjectionBindingType
{
    /// <summary>A new instance for everybody who asks.</summary>
    DEFAULT,

    /// <summary>One instance, made for the first who asks.</summary>
    SINGLETON,

    /// <summary>An object that exists already.</summary>
    VALUE,
}

/// <summary>Says what everybody gets who asks for a type.</summary>
public sealed class InjectionBinding() : Binding<InjectionBinding>(BindingConstraintType.MANY, BindingConstraintType.ONE)
{
    private readonly SemiBinding supplyList = new(BindingConstraintType.MANY);

    public InjectionBindingType Type { get; private set; }

    /// <summary>The value still has to be filled when it is handed out.</summary>
    public bool NeedsInjection { get; private set; } = true;

    /// <summary>Shared by all contexts.</summary>
    public bool IsCrossContext { get; private set; }

    /// <summary>When there are any, the binding serves only these types.</summary>
    public IEnumerable<Type> SuppliedTypes => supplyList.All.Cast<Type>();

    internal Action<InjectionBinding, Type>? Supplier { get; set; }

    public InjectionBinding ToSingleton()
    {
        // An object that was given is the only one anyway.
        if (Type != InjectionBindingType.VALUE)
            Type = InjectionBindingType.SINGLETON;
        return Register();
    }

    /// <exception cref="InjectionException">The object is none of what is asked for.</exception>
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

    /// <summary>Serves only what is injected into objects of that type.</summary>
    public InjectionBinding SupplyTo(Type target)
    {
        supplyList.Add(target);
        Supplier?.Invoke(this, target);
        return this;
    }

    internal void StopSupplying(Type target) => supplyList.Remove(target);

    /// <summary>From now on everybody gets this instance.</summary>
    internal void Keep(object instance) => Replace(instance);
}
