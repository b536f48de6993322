using System.Reflection;

namespace Vexil.extensions.injector;

/// <summary>Makes instances for the injector.</summary>
public static class InjectorFactory
{
    /// <param name="type">The class to make.</param>
    /// <param name="argumentFor">Finds what a parameter of the constructor asks for.</param>
    /// <exception cref="InjectionException">The type is an interface or an abstract class.</exception>
    public static object Get(Type type, Func<ParameterInfo, object> argumentFor)
    {
        if (type.IsInterface || type.IsAbstract)
            throw new InjectionException(InjectionExceptionType.NOT_INSTANTIABLE,
                $"InjectorFactory can't instantiate an Interface or Abstract Class. Class: {type}");
        var constructor = ReflectionBinder.Get(type).Constructor;
        return constructor.Invoke(BindingFlags.DoNotWrapExceptions, null, [.. constructor.GetParameters().Select(argumentFor)], null);
    }
}
