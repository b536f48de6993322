using Thornmaw.Engine;

namespace ZindleTools.Collections;

/// <summary>The dictionary to derive from, in a named class beside the component that uses it.</summary>
[Storable]
public class SerializableDictionary<TKey, TValue>(
    string keyName = "Key", string valueName = "Value", string newKeyName = "New Key")
    : AbstractSerializableDictionary<TKey, TValue>(keyName, valueName, newKeyName)
    where TKey : notnull;

/// <summary>The same for entries that an editor lets people select.</summary>
[Storable]
public class SerializableObjectDictionary<TKey, TValue> : AbstractSerializableDictionary<TKey, TValue> where TKey : notnull
{
    public SerializableObjectDictionary(string keyName = "Key", string valueName = "Value", string newKeyName = "New Key")
        : base(keyName, valueName, newKeyName) => drawSelection = true;
}
