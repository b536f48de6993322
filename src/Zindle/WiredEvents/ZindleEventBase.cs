using System.Reflection;
using Thornmaw.Engine;

namespace ZindleTools.Events;

/// <summary>
/// An event that can be wired in scene and template files as well as in code. Listeners from files are called first, then those
/// added by code, both in the order of adding; a listener that throws keeps the rest from being called.
/// </summary>
[Storable]
public abstract partial class ZindleEventBase : IStorageCallbacks, IWiredEvent
{
    private static readonly Stack<object?[]>[] IdleArguments = [[], [], [], [], []];

    // Caches the full names of event types, which the runtime would build again for every copy of a template.
    private static readonly Dictionary<Type, string> TypeNames = [];

    private readonly ZindleInvokeGroup m_Calls = new();
    [Stored, FormerName("m_PersistentListeners")] private SerializedZindleCallerGroup m_PersistentCalls = new();
    [Stored, FormerName("m_TypeName")] private string m_ConcreteTypeName;
    [Stored] private List<string> m_parameterNames;
    private bool m_dirty;

    protected ZindleEventBase(params string[] parameterNames)
    {
        m_ConcreteTypeName = TypeName();
        m_parameterNames = [.. parameterNames];
        internalCalls = new(this);
    }

    /// <summary>Edits the listeners that are stored with the event.</summary>
    public InternalZindleEventBase internalCalls { get; }

    protected string ConcreteTypeName => m_ConcreteTypeName;

    IReadOnlyList<Type> IWiredEvent.ParameterTypes => GetParameterTypes();

    public abstract IReadOnlyList<Type> GetParameterTypes();

    public int GetPersistentEventCount() => m_PersistentCalls.Count;

    public EngineObject? GetPersistentTarget(int index) => m_PersistentCalls.GetListener(index).Target;

    public string GetPersistentMethodName(int index) => m_PersistentCalls.GetListener(index).MethodName;

    public void SetCallState(int index, ListenerCallState state)
    {
        m_PersistentCalls.GetListener(index).CallState = state;
        DirtyCalls();
    }

    /// <summary>Removes what code has added; listeners from files stay.</summary>
    public void RemoveAllListeners() => m_Calls.Clear();

    void IWiredEvent.AddWiredCall(WiredCall call, MethodInfo method)
    {
        m_PersistentCalls.AddListener(WiredCallReader.Read(call, method));
        DirtyCalls();
    }

    public virtual void OnBeforeSerialize() { }

    public virtual void OnAfterDeserialize()
    {
        DirtyCalls();
        m_ConcreteTypeName = TypeName();
    }

    public override string ToString() => $"{GetType().FullName} {GetType().FullName}";

    /// <summary>An array for the values of one call. Nested calls of an event get one each.</summary>
    protected static object?[] BorrowArguments(int count) =>
        IdleArguments[count].TryPop(out var idle) ? idle : new object?[count];

    /// <summary>Calls the listeners and takes the array back.</summary>
    protected void InvokeBorrowed(object?[] values)
    {
        try
        {
            Invoke(values);
        }
        finally
        {
            Array.Clear(values);
            IdleArguments[values.Length].Push(values);
        }
    }

    protected void Invoke(object?[] values)
    {
        if (m_dirty)
        {
            // An earlier attempt that failed may have left some calls behind.
            m_Calls.ClearSerializedCalls();
            m_PersistentCalls.Initialize(m_Calls, internalCalls);
            m_dirty = false;
        }
        m_Calls.Invoke(values);
    }

    protected void RemoveListener(object? target, MethodInfo method) => m_Calls.RemoveListener(target, method);

    private string TypeName()
    {
        var type = GetType();
        return TypeNames.TryGetValue(type, out var name) ? name : TypeNames[type] = type.AssemblyQualifiedName!;
    }

    private void DirtyCalls()
    {
        m_Calls.ClearSerializedCalls();
        m_dirty = true;
    }
}
