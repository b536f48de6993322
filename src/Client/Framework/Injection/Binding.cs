namespace Vexil.framework;

/// <summary>The name under which bindings without a name are filed.</summary>
public enum BindingConst
{
    UNNAMED,
}

/// <summary>
/// Ties keys to values, under a name if it has one. It is registered with its binder by the first value or name, and again
/// whenever one of them changes.
/// </summary>
public abstract class Binding<TSelf>(BindingConstraintType keys, BindingConstraintType values)
    where TSelf : Binding<TSelf>
{
    private readonly SemiBinding _key = new(keys);
    private readonly SemiBinding _value = new(values);
    private readonly SemiBinding _name = new(BindingConstraintType.ONE);

    /// <summary>Registers the binding with the binder that made it.</summary>
    internal Action<TSelf>? Resolver { get; set; }

    public IReadOnlyList<object?> Keys => _key.All;

    public IReadOnlyList<object?> Values => _value.All;

    public object? Value => _value.Value;

    public object Name => _name.Value ?? BindingConst.UNNAMED;

    /// <summary>Gives way to any binding of the same key and name that is not weak.</summary>
    public bool IsWeak { get; private set; }

    /// <summary>Adds a further key.</summary>
    public TSelf Bind<T>() => Bind(typeof(T));

    public TSelf Bind(object key)
    {
        _key.Add(key);
        return (TSelf)this;
    }

    public TSelf To<T>() => To(typeof(T));

    public TSelf To(object? value)
    {
        _value.Add(value);
        return Register();
    }

    public TSelf ToName(object? name)
    {
        _name.Add(name);
        return Register();
    }

    public TSelf Named(object? name) => ToName(name);

    public TSelf Weak()
    {
        IsWeak = true;
        return (TSelf)this;
    }

    /// <summary>Replaces the value without registering the binding again.</summary>
    protected void Replace(object? value) => _value.Add(value);

    protected TSelf Register()
    {
        Resolver?.Invoke((TSelf)this);
        return (TSelf)this;
    }
}
