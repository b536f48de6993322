using Vexil.framework;

namespace Vexil.extensions.injector;

/// <inheritdoc cref="IInjectionBinder"/>
public class InjectionBinder : Binder<InjectionBinding>, IInjectionBinder
{
    private readonly Dictionary<(Type Type, Type Target), InjectionBinding> suppliers = [];

    public InjectionBinder() => Injector = new(this);

    public Injector Injector { get; }

    public override InjectionBinding Bind(object key)
    {
        var binding = base.Bind(key);
        binding.Supplier = Supply;
        return binding;
    }

    public T GetInstance<T>(object? name = null) => (T)GetInstance(typeof(T), name)!;

    public object? GetInstance(Type type, object? name = null)
    {
        var binding = GetBinding(type, name) ?? throw new InjectionException(InjectionExceptionType.NULL_BINDING,
            $"InjectionBinder has no binding for:\n\tkey: {type}\nname: {name}");
        return Injector.InjectOnce(binding, InjectorFor(binding).Instantiate(binding, inject: false));
    }

    public InjectionBinding? GetSupplier(Type type, Type target) => suppliers.GetValueOrDefault((type, target));

    public void Unsupply<T, TTarget>() => Unsupply(typeof(T), typeof(TTarget));

    public void Unsupply(Type type, Type target)
    {
        if (suppliers.Remove((type, target), out var binding))
            binding.StopSupplying(target);
    }

    /// <summary>The injector that creates the instance of a binding.</summary>
    protected virtual Injector InjectorFor(InjectionBinding binding) => Injector;

    private void Supply(InjectionBinding binding, Type target)
    {
        foreach (var key in binding.Keys)
            suppliers[((Type)key!, target)] = binding;
    }
}

/// <inheritdoc cref="ICrossContextInjectionBinder"/>
public sealed class CrossContextInjectionBinder : InjectionBinder, ICrossContextInjectionBinder
{
    private readonly HashSet<(object Key, object Name)> _shared = [];

    public IInjectionBinder? CrossContextBinder { get; set; }

    /// <summary>The context's own binding comes first.</summary>
    public override InjectionBinding? GetBinding(object key, object? name = null) =>
        base.GetBinding(key, name) ?? CrossContextBinder?.GetBinding(key, name);

    public override void ResolveBinding(InjectionBinding binding, object key)
    {
        if (!binding.IsCrossContext || CrossContextBinder is null)
        {
            base.ResolveBinding(binding, key);
            return;
        }
        Withdraw(binding, key);
        _shared.Add((key, binding.Name));
        CrossContextBinder.ResolveBinding(binding, key);
    }

    /// <summary>Removes a shared binding only if it was made by this context: others may still need theirs.</summary>
    public override void Unbind(object key, object? name = null)
    {
        base.Unbind(key, name);
        if (_shared.Remove((key, name ?? BindingConst.UNNAMED)))
            CrossContextBinder!.Unbind(key, name);
    }

    protected override Injector InjectorFor(InjectionBinding binding) =>
        binding.IsCrossContext && CrossContextBinder is { } shared ? shared.Injector : Injector;
}
