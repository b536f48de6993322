using System.Reflection;

namespace Thornmaw.Engine;

/// <summary>The method that a <see cref="WiredCall"/> names, found once and ready to be called.</summary>
internal sealed class WiredMethod
{
    private readonly EngineObject _target;
    private readonly MethodInvoker _invoker;
    private readonly object?[] _fixedValues;
    private readonly int[] _fromEvent;
    private readonly object?[] _values;

    private WiredMethod(WiredCall call, MethodInfo method)
    {
        _target = call.Target!;
        _invoker = MethodInvoker.Create(method);
        var parameters = method.GetParameters();
        _values = new object?[parameters.Length];
        _fixedValues = new object?[parameters.Length];
        _fromEvent = new int[parameters.Length];
        for (var i = 0; i < parameters.Length; i++)
        {
            var type = parameters[i].ParameterType;
            _fromEvent[i] = call.Arguments[i].FromEvent;
            if (_fromEvent[i] >= 0)
                continue;
            _fixedValues[i] = IsReference(type) ? call.Arguments[i].Object : ValueText.Read(type, call.Arguments[i].Text);
        }
    }

    /// <summary>Null if the call's target is missing or destroyed, or if the method cannot be called, which is logged.</summary>
    public static WiredMethod? Bind(WiredCall call, IReadOnlyList<Type> eventTypes)
    {
        if (!call.Target.IsAlive())
            return null;
        try
        {
            return new(call, Find(call, eventTypes));
        }
        catch (FormatException exception)
        {
            Log.Error($"{call.Target} cannot be called by an event: {exception.Message}.", call.Target);
            return null;
        }
    }

    /// <summary>The first public method or property setter of that name that can take the arguments.</summary>
    /// <exception cref="FormatException">There is none; the message says what exists.</exception>
    public static MethodInfo Find(WiredCall call, IReadOnlyList<Type> eventTypes)
    {
        var type = call.Target!.GetType();
        var named = Named(type, call.Method);
        if (named.Length == 0)
            throw new FormatException($"{type.Name} has no public method '{call.Method}'");
        return named.FirstOrDefault(Fits) ?? throw new FormatException(
            $"{type.Name}.{call.Method} does not take these {call.Arguments.Count} arguments; there is "
            + string.Join(", ", named.Select(method => $"({Parameters(method)})")));

        bool Fits(MethodInfo method)
        {
            var parameters = method.GetParameters();
            if (parameters.Length != call.Arguments.Count)
                return false;
            for (var i = 0; i < parameters.Length; i++)
                if (!Takes(parameters[i].ParameterType, call.Arguments[i], eventTypes))
                    return false;
            return true;
        }
    }

    /// <summary>Public methods of that name, and the setter of such a property.</summary>
    public static MethodInfo[] Named(Type type, string name) =>
        [.. type.GetMethods(BindingFlags.Instance | BindingFlags.Public)
            .Where(method => !method.IsGenericMethod && (method.Name == name || method.Name == "set_" + name))];

    public static string Parameters(MethodInfo method) =>
        string.Join(", ", method.GetParameters().Select(parameter => parameter.ParameterType.Name));

    public void Call(ReadOnlySpan<object?> eventValues)
    {
        if (_target.IsDestroyed)
            return;
        for (var i = 0; i < _values.Length; i++)
            _values[i] = _fromEvent[i] < 0 ? _fixedValues[i] : eventValues[_fromEvent[i]];
        try
        {
            _invoker.Invoke(_target, _values.AsSpan());
        }
        catch (Exception exception)
        {
            Log.Exception(exception, _target);
        }
    }

    private static bool Takes(Type parameter, WiredArgument argument, IReadOnlyList<Type> eventTypes)
    {
        if (argument.FromEvent >= 0)
            return argument.FromEvent < eventTypes.Count && parameter.IsAssignableFrom(eventTypes[argument.FromEvent]);
        if (IsReference(parameter))
            return argument.Text == "" && (argument.Object is null || parameter.IsInstanceOfType(argument.Object));
        if (argument.Object is not null || !ValueText.Knows(parameter))
            return false;
        try
        {
            ValueText.Read(parameter, argument.Text);
            return true;
        }
        catch (FormatException)
        {
            return false;
        }
    }

    private static bool IsReference(Type type) => typeof(EngineObject).IsAssignableFrom(type) || type.IsInterface;
}
