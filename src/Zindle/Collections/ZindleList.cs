using System.Collections;
using Thornmaw.Engine;

namespace ZindleTools.Collections;

/// <summary>What an editor needs to know about a stored list, whatever the type of its items.</summary>
[Storable]
public abstract class BaseZindleList(bool drawSelection = false)
{
    public bool drawSelection = drawSelection;
    [Stored] protected string? listType;

    public virtual bool CanAcceptDragAndDrop(EngineObject[] objects) => false;

    public virtual void AddByDragAndDrop(EngineObject[] objects) { }

    public abstract void AddDefaultValue();
}

/// <summary>A list that scenes and assets hold under a class of its own.</summary>
[Storable]
public abstract class ZindleList<T> : BaseZindleList, IList<T>, IList
{
    [Stored] protected List<T>? m_list;

    protected ZindleList(bool drawSelection = false) : base(drawSelection) => listType = typeof(T).AssemblyQualifiedName;

    public List<T> list => m_list ??= [];

    public int Count => list.Count;

    public bool IsReadOnly => false;

    public T this[int index]
    {
        get => list[index];
        set => list[index] = value;
    }

    public override void AddDefaultValue() => Add(default!);

    /// <summary>Uses the given list itself, not a copy. False if it is the same one as before.</summary>
    public bool SetList(List<T> newList)
    {
        if (ReferenceEquals(m_list, newList))
            return false;
        m_list = newList;
        return true;
    }

    public void Add(T item) => list.Add(item);
    public void Insert(int index, T item) => list.Insert(index, item);
    public bool Remove(T item) => list.Remove(item);
    public void RemoveAt(int index) => list.RemoveAt(index);
    public void Clear() => list.Clear();
    public bool Contains(T item) => list.Contains(item);
    public int IndexOf(T item) => list.IndexOf(item);
    public void CopyTo(T[] array, int arrayIndex) => list.CopyTo(array, arrayIndex);

    public IEnumerator<T> GetEnumerator() => (m_list ?? Enumerable.Empty<T>()).GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private IList Untyped => list;
    object? IList.this[int index] { get => Untyped[index]; set => Untyped[index] = value; }
    bool IList.IsFixedSize => false;
    bool ICollection.IsSynchronized => false;
    object ICollection.SyncRoot => Untyped.SyncRoot;
    int IList.Add(object? value) => Untyped.Add(value);
    bool IList.Contains(object? value) => Untyped.Contains(value);
    int IList.IndexOf(object? value) => Untyped.IndexOf(value);
    void IList.Insert(int index, object? value) => Untyped.Insert(index, value);
    void IList.Remove(object? value) => Untyped.Remove(value);
    void ICollection.CopyTo(Array array, int index) => Untyped.CopyTo(array, index);
}
