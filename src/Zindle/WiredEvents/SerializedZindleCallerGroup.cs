using Thornmaw.Engine;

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

    /// <summary>Makes every listener ready to be called. One without a living object or a fitting method is left out.</summary>
    public void Initialize(ZindleInvokeGroup calls, ZindleEventBase.InternalZindleEventBase zindleEvent)
    {
        foreach (var listener in m_Calls)
            if (listener.IsValid && listener.GetInvoker(zindleEvent) is { } invoker)
                calls.AddSerializedListener(invoker);
    }
}
