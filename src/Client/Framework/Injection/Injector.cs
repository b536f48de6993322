using System.Reflection;

namespace Vexil.extensions.injector;

/// <summary>Creates the instances of bindings, and fills properties that are marked with <c>[Inject]</c>.</summary>
public sealed class Injector(IInjectionBinder binder)
{
    private const int INFINITY_LIMIT = 10;
    private readonly Dictionary<InjectionBinding, int> depthLimit = [];

    /// <summary>Fills an object that exists, runs its marked methods and returns it.</summary>
    /// <exception cref="InjectionException">Something that it asks for is not bound.</exception>
    public object Inject(object target)
    {
        if (target is null)
            throw new InjectionException(InjectionExceptionType.NULL_TARGET, "Attempt to inject into null instance");
        if (IsPlain(target.GetType()))
            return target;
        var reflected = ReflectionBinder.Get(target.GetType());
        foreach (var setter in reflected.Setters)
            setter.Invoker.Invoke(target, ValueFor(setter.Property.PropertyType, setter.Name, target.GetType(), target, setter.Property.Name));
        foreach (var method in reflected.PostConstructors)
            method.Invoke(target);
        return target;
    }

    /// <summary>Sets all injected properties back to null.</summary>
    public void Uninject(object target)
    {
        foreach (var setter in ReflectionBinder.Get(target.GetType()).Setters)
            setter.Invoker.Invoke(target, [null]);
    }

    /// <summary>The instance that a binding stands for, created now if there is none yet.</summary>
    public object? Instantiate(InjectionBinding binding, bool inject)
    {
        var depth = depthLimit.GetValueOrDefault(binding) + 1;
        if (depth > INFINITY_LIMIT)
            throw new InjectionException(InjectionExceptionType.CIRCULAR_DEPENDENCY,
                "There appears to be a circular dependency. Terminating loop.");
        depthLimit[binding] = depth;
        try
        {
            var instance = InstanceOf(binding);
            return inject ? InjectOnce(binding, instance) : instance;
        }
        finally
        {
            if (depth == 1)
                depthLimit.Remove(binding);
            else
                depthLimit[binding] = depth - 1;
        }
    }

    /// <summary>Injects an instance; a shared one only the first time that it is handed out.</summary>
    internal object? InjectOnce(InjectionBinding binding, object? instance)
    {
        if (!binding.NeedsInjection || instance is null)
            return instance;
        var isShared = binding.Type != InjectionBindingType.DEFAULT;
        // Marked as injected beforehand, because its dependencies may need this same instance.
        if (isShared)
            binding.ToInject(false);
        try
        {
            return Inject(instance);
        }
        catch
        {
            binding.ToInject(true);
            throw;
        }
    }

    private object? InstanceOf(InjectionBinding binding)
    {
        if (binding.Type == InjectionBindingType.VALUE || binding.Value is not (null or Type))
            return binding.Value;
        var type = (Type)(binding.Value ?? binding.Keys[0])!;
        if (IsPlain(type))
            return null;
        var instance = InjectorFactory.Get(type, parameter =>
            ValueFor(parameter.ParameterType, parameter.GetCustomAttribute<InjectAttribute>()?.Name, type, type));
        if (binding.Type == InjectionBindingType.SINGLETON)
            binding.Keep(instance);
        return instance;
    }

    private object ValueFor(Type type, object? name, Type targetType, object target, string? property = null)
    {
        var binding = binder.GetSupplier(type, targetType) ?? binder.GetBinding(type, name)
            ?? throw Failure(InjectionExceptionType.NULL_BINDING, "Attempt to Instantiate a null binding");
        return Instantiate(binding, inject: true)
            ?? throw Failure(InjectionExceptionType.NULL_VALUE_INJECTION, "Attempt to inject null into a target object");

        InjectionException Failure(InjectionExceptionType kind, string message) =>
            new(kind, message + (property is null ? "" : $"\n\t\ttarget property: {property}")
                + $"\n\t\ttarget: {target}\n\t\ttype: {type}\n\t\tname: {name}");
    }

    private static bool IsPlain(Type type) => type.IsPrimitive || type == typeof(decimal) || type == typeof(string);
}
