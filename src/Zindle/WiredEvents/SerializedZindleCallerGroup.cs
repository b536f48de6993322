using Thornmaw.Engine;
using ZindleTools.API;

namespace ZindleTools.Events;

/// <summary>The listeners that files have given to one event.</summary>
[Storable]
public sealed class SerializedZindleCallerGroup
{
    [Stored, FormerName("m_Listeners")] private List<SerializedZindleCaller> m_Calls = [];

    public int Count => m_Calls.Count;

    public SerializedZindleCaller GetListener(int index) => m_Calls[index];

    public List<SerializedZindleCaller> GetListeners() => m_Calls;

    public void AddListener() => AddListener(new SerializedZindleCaller());

    public void AddListener(SerializedZindleCaller listener) => m_Calls.Add(listener);

    public void RemoveListener(int index) => m_Calls.RemoveAt(index);

    public void RemoveListeners(EngineObject target, string methodName) =>
        m_Calls.RemoveAll(listener => listener.Target == target && listener.MethodName == methodName);

    public void Clear() => m_Calls.Clear();

    public void SetListener(int index, EngineObject? target, string methodName) => m_Calls[index].BindContract(target, methodName);

    /// <summary>The listener stays in the list, but calls nothing.</summary>
    public void ClearListener(int index) => m_Calls[index].UnbindContract();

    public void InitalizeArgumentList(int index, IReadOnlyList<ZindleArgumentType> types) => m_Calls[index].InitalizeArgumentList(types);

    public void SetArgumentType(int index, int argument, ZindleArgumentType type) => m_Calls[index].SetArgumentType(argument, type);

    public void SetStaticArgument(int index, int argument, object? value) => m_Calls[index].SetStaticArgument(argument, value);

    public void SetStaticArguments(int index, IReadOnlyList<int> arguments, IReadOnlyList<object?> values) =>
        m_Calls[index].SetStaticArguments(arguments, values);

    public void SetDynamicArgument(int index, int argument, int parameter) => m_Calls[index].SetDynamicArgument(argument, parameter);

    public void SetDynamicArguments(int index, IReadOnlyList<int> arguments, IReadOnlyList<int> parameters) =>
        m_Calls[index].SetDynamicArguments(arguments, parameters);

    /// <summary>Makes every listener ready to be called. One without a living object or a fitting method is left out.</summary>
    public void Initialize(ZindleInvokeGroup calls, ZindleEventBase.InternalZindleEventBase zindleEvent)
    {
        foreach (var listener in m_Calls)
            if (listener.IsValid && listener.GetInvoker(zindleEvent) is { } invoker)
                calls.AddSerializedListener(invoker);
    }
}
