using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text.Json;
using System.Text.Json.Nodes;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Services;

/// <summary>
/// Which members of which classes travel in a catalogue's JSON, and how their values are written and merged. A member without a key
/// keeps the designer's value. Unlike a content file, a text holds every key, so that a value changed to 0 arrives too.
/// </summary>
internal sealed class JsonKeys
{
    private const float RawOne = 1 << FP.FractionalBits;
    private const BindingFlags Members = BindingFlags.Public | BindingFlags.Instance | BindingFlags.IgnoreCase;

    private readonly List<(Type Owner, Key Key)> _keys = [];

    /// <summary>Adds keys in document order, a base class before its subclasses. A key is the member's name, or "key=Member".</summary>
    public JsonKeys Add<T>(params string[] keys) => Add<T>(KeyForm.Plain, keys);

    public JsonKeys Add<T>(KeyForm form, params string[] keys)
    {
        foreach (var names in keys.Select(key => key.Split('=')))
        {
            var member = typeof(T).GetField(names[^1], Members) ?? (MemberInfo?)typeof(T).GetProperty(names[^1], Members);
            _keys.Add((typeof(T), new Key(names[0], member ?? throw new MissingMemberException(typeof(T).Name, names[^1]), form)));
        }
        return this;
    }

    public JsonKeys AddShapes() => Add<ShapeConfig>("ColliderType=Kind", "PolygonCollider=Polygon", "CircleRadius", "BoxExtents").Add<FPVector2>("x", "y");

    public JsonObject Write(object record) =>
        new(KeysOf(record).Select(key => KeyValuePair.Create<string, JsonNode?>(key.Name, Write(key.Get(record), key.Type, key.Form))));

    /// <summary>The record itself where the text changes nothing, otherwise a copy that shares all that stayed as it was.</summary>
    public object Merge(object record, JsonObject text)
    {
        var merged = record;
        foreach (var key in KeysOf(record))
        {
            if (text[key.Name] is not { } node)
                continue;
            var before = key.Get(record);
            var after = Merge(before, node, key.Type, key.Form);
            if (ReferenceEquals(before, after))
                continue;
            if (ReferenceEquals(merged, record))
                merged = MemberwiseClone(record);
            key.Set(merged, after);
        }
        return merged;
    }

    public bool Cover(AssetField field) => _keys.Exists(row => row.Owner.IsAssignableFrom(field.Owner) && row.Key.Member.Name == field.Name);

    private IEnumerable<Key> KeysOf(object record) => _keys.Where(row => row.Owner.IsInstanceOfType(record)).Select(row => row.Key);

    private JsonNode Write(object? value, Type type, KeyForm form) => value switch
    {
        FP number => number.AsFloat,
        int whole => whole,
        bool flag => flag,
        Enum member => form == KeyForm.Integer ? JsonValue.Create(Convert.ToInt32(member)) : JsonValue.Create(member.ToString()),
        IAssetLink link => link.Guid ?? "",
        _ when type == typeof(string) => (string?)value ?? "",
        _ when type.IsArray => new JsonArray([.. ((Array?)value)?.Cast<object>().Select(item => Write(item, type.GetElementType()!, form)) ?? []]),
        _ => Write(value ?? NewRecord(type)),
    };

    /// <summary>Returns the very object that it was given when the value stays.</summary>
    private object? Merge(object? before, JsonNode node, Type type, KeyForm form)
    {
        if (type.IsArray)
            return MergeList((Array?)before, node as JsonArray ?? throw Mismatch(node, "a list"), type.GetElementType()!, form);
        if (type == typeof(string))
            return Text(node) == ((string?)before ?? "") ? before : Text(node);
        if (before is IAssetLink link)
            return Text(node) == (link.Guid ?? "") ? before : Activator.CreateInstance(type, Text(node));
        if (ReadPlain(node, type, form) is { } plain)
            return plain.Equals(before) ? before : plain;

        var record = before ?? NewRecord(type);
        var merged = Merge(record, node as JsonObject ?? throw Mismatch(node, "an object"));
        return ReferenceEquals(merged, record) ? before : merged;
    }

    /// <summary>The text decides the length. What an entry leaves out comes from the entry that stood in its place.</summary>
    private Array? MergeList(Array? before, JsonArray text, Type itemType, KeyForm form)
    {
        var isChanged = text.Count != (before?.Length ?? 0);
        var merged = Array.CreateInstance(itemType, text.Count);
        for (var i = 0; i < text.Count; i++)
        {
            var former = i < before?.Length ? before.GetValue(i) : itemType == typeof(string) ? "" : NewRecord(itemType);
            var item = text[i] is { } node ? Merge(former, node, itemType, form) : former;
            isChanged |= !ReferenceEquals(item, former);
            merged.SetValue(item, i);
        }
        return isChanged ? merged : before;
    }

    private static object? ReadPlain(JsonNode node, Type type, KeyForm form)
    {
        if (type == typeof(FP))
        {
            var number = Value<float>(node, "a number");
            return FP.FromRaw(checked((long)((form == KeyForm.Truncated ? MathF.Truncate(number) : number) * RawOne)));
        }
        if (type == typeof(int))
            return Value<int>(node, "a whole number");
        if (type == typeof(bool))
            return Value<bool>(node, "true or false");
        return type.IsEnum ? Enum.Parse(type, node.ToString()) : null;
    }

    private static string Text(JsonNode node) => Value<string>(node, "a text");

    private static T Value<T>(JsonNode node, string expected) =>
        node is JsonValue value && value.TryGetValue<T>(out var read) ? read : throw Mismatch(node, expected);

    private static JsonException Mismatch(JsonNode node, string expected) => new($"{node.GetPath()} must be {expected}.");

    /// <summary>Structures have no initial values, but the match expects their lists to be there.</summary>
    private static object NewRecord(Type type)
    {
        var record = Activator.CreateInstance(type)!;
        foreach (var field in type.GetFields(Members).Where(field => field.FieldType.IsArray))
            field.SetValue(record, Array.CreateInstance(field.FieldType.GetElementType()!, 0));
        return record;
    }

    [UnsafeAccessor(UnsafeAccessorKind.Method)]
    private static extern object MemberwiseClone(object original);

    private sealed record Key(string Name, MemberInfo Member, KeyForm Form)
    {
        public Type Type => Member is FieldInfo stored ? stored.FieldType : ((PropertyInfo)Member).PropertyType;

        public object? Get(object owner) => Member is FieldInfo field ? field.GetValue(owner) : ((PropertyInfo)Member).GetValue(owner);

        public void Set(object owner, object? value)
        {
            if (Member is FieldInfo field)
                field.SetValue(owner, value);
            else
                ((PropertyInfo)Member).SetValue(owner, value);
        }
    }
}

/// <summary>How a key differs from the usual form of its type.</summary>
internal enum KeyForm
{
    Plain,

    /// <summary>An enumeration that is written as its number.</summary>
    Integer,

    /// <summary>A number that loses its fraction when it is read.</summary>
    Truncated,
}
