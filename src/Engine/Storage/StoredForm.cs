namespace Thornmaw.Engine;

internal enum StoredKind
{
    /// <summary>Written as one text; shared by copies, because it never changes.</summary>
    Value,

    /// <summary>Points to an object, a component or an asset.</summary>
    Reference,

    /// <summary>A plain object of its own, with stored members.</summary>
    Nested,

    /// <summary>An array or a list.</summary>
    List,
}

/// <summary>How values of one type are stored and copied.</summary>
internal sealed class StoredForm
{
    private static readonly Dictionary<Type, StoredForm?> Known = [];

    private StoredForm(Type type, StoredKind kind, StoredForm? item = null)
    {
        (Type, Kind, Item) = (type, kind, item);
        IsPlain = kind == StoredKind.Value || item is { IsPlain: true };
    }

    public Type Type { get; }

    public StoredKind Kind { get; }

    /// <summary>Form of a list's elements.</summary>
    public StoredForm? Item { get; }

    /// <summary>True when nothing inside can refer to an object.</summary>
    public bool IsPlain { get; }

    /// <summary>Nothing for a type that files cannot hold.</summary>
    public static StoredForm? Of(Type type)
    {
        if (Known.TryGetValue(type, out var form))
            return form;
        return Known[type] = Find(type);
    }

    /// <summary>Clears the cache, since types may have been registered after they were looked up.</summary>
    public static void Forget()
    {
        Known.Clear();
        StoredType.Forget();
    }

    private static StoredForm? Find(Type type)
    {
        if (ValueText.Knows(type))
            return new(type, StoredKind.Value);
        if (typeof(EngineObject).IsAssignableFrom(type))
            return new(type, StoredKind.Reference);
        if (ItemType(type) is { } itemType)
            return Of(itemType) is { } item ? new(type, StoredKind.List, item) : null;
        return type.IsDefined(typeof(StorableAttribute), inherit: true) ? new(type, StoredKind.Nested) : null;
    }

    private static Type? ItemType(Type type) =>
        type.IsSZArray ? type.GetElementType()
        : type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GetGenericArguments()[0]
        : null;
}
