using System.Reflection;

namespace ZindleTools.Events;

/// <summary>The listeners of one event: first those from files, then those added by code.</summary>
public sealed class ZindleInvokeGroup
{
    private readonly List<ZindleBaseInvoker> m_PersistentCalls = [];
    private readonly List<ZindleBaseInvoker> m_RuntimeCalls = [];

    // Replaced as a whole, so that a call under way keeps its listeners when one of them changes the event or raises it again.
    private ZindleBaseInvoker[] m_ExecutingCalls = [];
    private bool m_dirty = true;

    public int Count => PersistentCount + RuntimeCount;

    public int PersistentCount => m_PersistentCalls.Count;

    public int RuntimeCount => m_RuntimeCalls.Count;

    public void AddSerializedListener(ZindleBaseInvoker invoker)
    {
        m_PersistentCalls.Add(invoker);
        m_dirty = true;
    }

    public void AddListener(ZindleBaseInvoker invoker)
    {
        m_RuntimeCalls.Add(invoker);
        m_dirty = true;
    }

    public void RemoveListener(object? target, MethodInfo method)
    {
        m_RuntimeCalls.RemoveAll(invoker => invoker.Have(target, method));
        m_dirty = true;
    }

    public void Clear()
    {
        m_RuntimeCalls.Clear();
        m_dirty = true;
    }

    public void ClearSerializedCalls()
    {
        m_PersistentCalls.Clear();
        m_dirty = true;
    }

    /// <summary>A listener that throws keeps those after it from being called.</summary>
    public void Invoke(object?[] values)
    {
        if (m_dirty)
        {
            m_ExecutingCalls = [.. m_PersistentCalls, .. m_RuntimeCalls];
            m_dirty = false;
        }
        foreach (var invoker in m_ExecutingCalls)
            invoker.Invoke(values);
    }
}
