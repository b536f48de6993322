using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Drawing;
using Thornmaw.Engine;
using ZindleTools.API;

namespace ZindleTools.Collections;

/// <summary>
/// A dictionary that scenes and assets can hold: files know its <c>keys</c> and <c>values</c>, code the dictionary made
/// from them. Each side is brought up to date when files are read or written.
/// </summary>
public abstract class AbstractSerializableDictionary<TKey, TValue>
    : BaseSerializableDictionary, IDictionary<TKey, TValue>, IStorageCallbacks, IZindleSavable
    where TKey : notnull
{
    /// <summary>The key of a new entry that somebody is adding in an editor.</summary>
    [Stored] protected TKey? newKey;
    [Stored] private TKey[]? keys;
    [Stored] private TValue[]? values;
    private Dictionary<TKey, TValue>? dict;

    protected AbstractSerializableDictionary(string keyName, string valueName, string newKeyName)
        : base(keyName, valueName, newKeyName) { }

    public int Count => dict?.Count ?? 0;

    public bool IsReadOnly => false;

    public ICollection<TKey> Keys => Dictionary.Keys;

    public ICollection<TValue> Values => Dictionary.Values;

    private Dictionary<TKey, TValue> Dictionary => dict ??= [];

    public TValue this[TKey key]
    {
        get => dict is null ? throw new KeyNotFoundException($"There is no '{key}': the dictionary is empty.") : dict[key];
        set => Dictionary[key] = value;
    }

    public void Add(TKey key, TValue value) => Dictionary.Add(key, value);

    public void Add(KeyValuePair<TKey, TValue> item) => Add(item.Key, item.Value);

    public void AddDefaultValue(TKey key) => Add(key, default!);

    /// <summary>Called by a button of an editor, with the rectangle of that button.</summary>
    public void AddWithOptions(TKey key, RectangleF rectangle) => AddDefaultValue(key);

    public bool Remove(TKey key) => dict?.Remove(key) ?? false;

    public bool Remove(KeyValuePair<TKey, TValue> item) => Pairs?.Remove(item) ?? false;

    public void RemoveAll(Predicate<KeyValuePair<TKey, TValue>> predicate)
    {
        if (dict is not null)
            dict = new(dict.Where(pair => !predicate(pair)));
    }

    /// <summary>Empties the dictionary; the stored arrays follow when the file is next written.</summary>
    public void Clear() => dict?.Clear();

    public void Reset() => Clear();

    public bool ContainsKey(TKey key) => dict?.ContainsKey(key) ?? false;

    public bool ContainsKey(object? key) => key is not null && ContainsKey((TKey)key);

    public bool Contains(KeyValuePair<TKey, TValue> item) => Pairs?.Contains(item) ?? false;

    public bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value)
    {
        if (dict is not null && key is not null)
            return dict.TryGetValue(key, out value);
        value = default;
        return false;
    }

    public void CopyTo(KeyValuePair<TKey, TValue>[] array, int arrayIndex) => Pairs?.CopyTo(array, arrayIndex);

    public Dictionary<TKey, TValue> CopyToDictionary() => new(dict!);

    public void CopyToDictionary(out Dictionary<TKey, TValue> copy) => copy = CopyToDictionary();

    public KeyValuePair<TKey?, TValue?> GetDefaultKeyValuePair() => default;

    public void ForEach(Action<KeyValuePair<TKey, TValue>> action)
    {
        foreach (var pair in this)
            action(pair);
    }

    public IEnumerator<KeyValuePair<TKey, TValue>> GetEnumerator() =>
        (dict ?? Enumerable.Empty<KeyValuePair<TKey, TValue>>()).GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>Takes over both arrays, as if they had been read from a file.</summary>
    public void SetDictionary(TKey[]? newKeys, TValue[]? newValues)
    {
        (keys, values) = (newKeys, newValues);
        OnAfterDeserialize();
    }

    public void SetDictionary(IDictionary<TKey, TValue>? source)
    {
        if (source is null)
            Clear();
        else
            SetDictionary([.. source.Keys], [.. source.Values]);
    }

    public void OnBeforeSerialize() => (keys, values) = (dict?.Keys.ToArray(), dict?.Values.ToArray());

    public void OnAfterDeserialize()
    {
        if (keys is null || values is null)
            return;
        dict = new(keys.Length);
        for (var i = 0; i < keys.Length; i++)
        {
            // A key that refers to something deleted must not cost the other pairs.
            if (keys[i] is { } key)
                dict[key] = i < values.Length ? values[i] : default!;
            else
                Log.Warning($"Entry {i} of {GetType().Name} has no key and was left out: give it one or remove it.");
        }
    }

    public object GetSerilizableObject()
    {
        OnBeforeSerialize();
        return new object?[] { keys, values };
    }

    public bool SetSerilizableObject(object? data)
    {
        if (data is not IEnumerable<object?> parts || parts.Take(2).ToArray() is not [TKey[] newKeys, TValue[] newValues])
            return false;
        SetDictionary(newKeys, newValues);
        return true;
    }

    private ICollection<KeyValuePair<TKey, TValue>>? Pairs => dict;
}
