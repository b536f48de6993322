using System.Reflection;

namespace Vexil.extensions.injector;

/// <summary>What injection has to know of a class.</summary>
public sealed class ReflectedClass
{
    private const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
    private readonly Type _type;

    internal ReflectedClass(Type type)
    {
        _type = type;
        Setters = [.. Levels(type).SelectMany(level => level.GetProperties(Own)).Select(Marked).OfType<ReflectedAttribute>()
            .GroupBy(setter => setter.Property.Name).Select(same => same.Last())];
        // A method and its override are one entry, so that the override runs only once.
        PostConstructors = [.. Levels(type).SelectMany(level => level.GetMethods(Own))
            .Select(method => (Method: method, Mark: method.GetCustomAttribute<PostConstructAttribute>(inherit: false)))
            .Where(found => found.Mark is not null)
            .DistinctBy(found => found.Method.GetBaseDefinition())
            .OrderBy(found => found.Mark!.Priority)
            .Select(found => MethodInvoker.Create(found.Method))];
        SignalMethods = [.. Levels(type).SelectMany(level => level.GetMethods(Own))
            .SelectMany(method => method.GetCustomAttributes<ListensToAttribute>(inherit: false).Select(mark => (method, mark.Signal)))];

        ReflectedAttribute? Marked(PropertyInfo property)
        {
            if (property.GetCustomAttribute<InjectAttribute>() is not { } mark)
                return null;
            if (property.SetMethod is { IsPublic: true } method)
                return new(property, mark.Name, MethodInvoker.Create(method));
            throw new ReflectionException(ReflectionExceptionType.CANNOT_INJECT_INTO_NONPUBLIC_SETTER,
                $"The class {type} has a non-public Injection setter {property.Name}. Make the setter public to allow injection.");
        }
    }

    /// <summary>Properties that injection fills.</summary>
    public IReadOnlyList<ReflectedAttribute> Setters { get; }

    /// <summary>Methods to run when the properties are filled.</summary>
    public IReadOnlyList<MethodInvoker> PostConstructors { get; }

    /// <summary>Methods that listen to a signal, each with the signal's class.</summary>
    public IReadOnlyList<(MethodInfo Method, Type Signal)> SignalMethods { get; }

    /// <summary>The marked constructor, or the one with the fewest parameters.</summary>
    public ConstructorInfo Constructor => field ??=
        _type.GetConstructors().FirstOrDefault(constructor => constructor.IsDefined(typeof(ConstructAttribute)))
        ?? _type.GetConstructors().MinBy(constructor => constructor.GetParameters().Length)
        ?? throw new ReflectionException(ReflectionExceptionType.CANNOT_REFLECT_INTERFACE,
            $"The reflector requires concrete classes.\nType {_type} has no constructor. Is it an interface?");

    private static IEnumerable<Type> Levels(Type type)
    {
        var levels = new Stack<Type>();
        for (var level = type; level is not null && level != typeof(object); level = level.BaseType)
            levels.Push(level);
        return levels;
    }
}

/// <summary>A property, and the name of the binding that fills it.</summary>
public sealed record ReflectedAttribute(PropertyInfo Property, object? Name, MethodInvoker Invoker);
