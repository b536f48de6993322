using System.Reflection;
using Thornmaw.Engine;
using ZindleTools.API;
using ZindleTools.Utilities;

namespace ZindleTools.Events;

public enum ListenerCallState
{
    Off = 0,
    EditorAndRuntime = 1,
    RuntimeOnly = 2,
}

public enum ListenerMode
{
    EventDefined = 0,
    Void = 1,
    Object = 2,
    Int = 3,
    Float = 4,
    String = 5,
    Bool = 6,
}

/// <summary>A listener as files hold it: an object, the name of a method and what to hand to it.</summary>
[Storable]
public sealed class SerializedZindleCaller
{
    private const int MostArguments = 4;

    private static readonly Type[] InvokerTypes =
        [typeof(ZindleInvoker), typeof(ZindleInvoker<>), typeof(ZindleInvoker<,>), typeof(ZindleInvoker<,,>), typeof(ZindleInvoker<,,,>)];

    [Stored, FormerName("instance")] private EngineObject? m_Target;
    [Stored, FormerName("methodName")] private string m_MethodName = "";
    [Stored, FormerName("m_Enabled")] private ListenerCallState m_CallState = ListenerCallState.RuntimeOnly;
    [Stored, FormerName("mode")] private ListenerMode m_Mode;
    [Stored, FormerName("arguments")] private ZindleArgumentCache? m_Arguments = null;
    [Stored] private List<ZindleArgumentCache>? m_zindleArguments;
    [Stored] private List<int>? m_dynamicMapping;

    public EngineObject? Target => m_Target;

    /// <summary>The setter of a property is called "set_" and the property's name.</summary>
    public string MethodName => m_MethodName;

    public ListenerCallState CallState { get => m_CallState; set => m_CallState = value; }

    public ListenerMode mode { get => m_Mode; set => m_Mode = value; }

    /// <summary>Held for older files; calls use <see cref="Arguments"/>.</summary>
    public ZindleArgumentCache? Argument => m_Arguments;

    public List<ZindleArgumentCache>? Arguments { get => m_zindleArguments; set => m_zindleArguments = value; }

    /// <summary>For each argument that the event brings, the position of its value there.</summary>
    public List<int>? DynamicMap { get => m_dynamicMapping; set => m_dynamicMapping = value; }

    public bool IsValid => m_Target.IsAlive() && !string.IsNullOrEmpty(m_MethodName);

    /// <summary>The record made ready to be called; nothing when its method can't be found.</summary>
    public ZindleBaseInvoker? GetInvoker(ZindleEventBase.InternalZindleEventBase? zindleEvent)
    {
        if (zindleEvent is null || m_CallState == ListenerCallState.RuntimeOnly && !GameLoop.IsPlaying)
            return null;
        return zindleEvent.FindMethod(this) is { } method
            ? GetStaticInvoker(m_Target, method, m_zindleArguments, m_dynamicMapping)
            : null;
    }

    /// <exception cref="ArgumentException">The method takes more arguments than a listener can have.</exception>
    public static ZindleBaseInvoker GetStaticInvoker(
        object? target, MethodInfo method, IReadOnlyList<ZindleArgumentCache>? arguments, IReadOnlyList<int>? dynamicMapping)
    {
        var types = Array.ConvertAll(method.GetCachedParameters(), parameter => parameter.ParameterType);
        if (types.Length > MostArguments)
            throw new ArgumentException(
                $"{method.DeclaringType?.Name}.{method.Name} takes {types.Length} arguments; an event hands over {MostArguments} at most.");
        var invoker = types.Length == 0 ? InvokerTypes[0] : InvokerTypes[types.Length].MakeGenericType(types);
        const BindingFlags constructor = BindingFlags.Instance | BindingFlags.Public | BindingFlags.CreateInstance | BindingFlags.DoNotWrapExceptions;
        return (ZindleBaseInvoker)Activator.CreateInstance(invoker, constructor, null, [target, method, arguments, dynamicMapping], null)!;
    }

    public void BindContract(EngineObject? target, string methodName) => (m_Target, m_MethodName) = (target, methodName);

    public void UnbindContract() => BindContract(null, "");

    /// <summary>Gives the listener as many arguments as there are types. Values that it has already are kept.</summary>
    public void InitalizeArgumentList(IReadOnlyList<ZindleArgumentType> types)
    {
        ArgumentNullException.ThrowIfNull(types);
        if (types.Count > MostArguments)
            throw new ArgumentOutOfRangeException(nameof(types), "SerializedZindleCaller only supports upto 4 arguments");
        GrowArgumentList(types.Count);
        m_zindleArguments!.RemoveRange(types.Count, m_zindleArguments.Count - types.Count);
        m_dynamicMapping = [.. Enumerable.Repeat(-1, types.Count)];
        for (var i = 0; i < types.Count; i++)
            m_zindleArguments[i].ZindleArgumentType = types[i];
    }

    /// <summary>Gives the listener an empty argument for each parameter of a method.</summary>
    internal void InitalizeArgumentList(MethodInfo method)
    {
        var types = Array.ConvertAll(method.GetCachedParameters(), parameter => parameter.ParameterType);
        InitalizeArgumentList(Array.ConvertAll(types, ZindleArgumentCache.GetKindFor));
        for (var i = 0; i < types.Length; i++)
            m_zindleArguments![i].DeclareObject(types[i]);
    }

    public void GrowArgumentList(int count)
    {
        m_zindleArguments ??= [];
        m_dynamicMapping ??= [];
        while (m_zindleArguments.Count < count)
            m_zindleArguments.Add(new());
        while (m_dynamicMapping.Count < count)
            m_dynamicMapping.Add(0);
    }

    public void SetArgumentType(int index, ZindleArgumentType type)
    {
        GrowArgumentList(index + 1);
        m_zindleArguments![index].ZindleArgumentType = type;
    }

    public void SetStaticArgument(int index, object? value)
    {
        GrowArgumentList(index + 1);
        m_zindleArguments![index].SetRawArgument(value);
        m_zindleArguments[index].Dynamic = false;
    }

    public void SetStaticArguments(IReadOnlyList<int> indices, IReadOnlyList<object?> values)
    {
        ArgumentNullException.ThrowIfNull(indices);
        ArgumentNullException.ThrowIfNull(values);
        foreach (var (index, value) in indices.Zip(values))
            SetStaticArgument(index, value);
    }

    public void SetDynamicArgument(int index, int target)
    {
        GrowArgumentList(index + 1);
        m_dynamicMapping![index] = Math.Max(target, 0);
        m_zindleArguments![index].Dynamic = true;
    }

    public void SetDynamicArguments(IReadOnlyList<int> indices, IReadOnlyList<int> targets)
    {
        ArgumentNullException.ThrowIfNull(indices);
        ArgumentNullException.ThrowIfNull(targets);
        foreach (var (index, target) in indices.Zip(targets))
            SetDynamicArgument(index, target);
    }
}
