using System.Collections.Immutable;
using System.Globalization;
using System.Text;
using System.Text.Json;

namespace Thornmaw.Services;

/// <summary>
/// A node of the realtime database: a bool, long, double or text, or named children. A node never changes; a write makes
/// new ones along its path, so that whoever holds an old tree keeps reading it undisturbed.
/// </summary>
internal sealed class DataNode
{
    private const int NodeBytes = 16;

    private static readonly ImmutableSortedDictionary<string, DataNode> None =
        ImmutableSortedDictionary.Create<string, DataNode>(Comparer<string>.Create(CompareKeys));

    private readonly ImmutableSortedDictionary<string, DataNode> _children;

    private DataNode(object value) => (Value, _children, Size) = (value, None, NodeBytes + ((value as string)?.Length ?? 0));

    private DataNode(ImmutableSortedDictionary<string, DataNode> children, long size) => (_children, Size) = (children, size);

    public static IReadOnlyDictionary<string, DataNode> NoChildren => None;

    /// <summary>Roughly the bytes that the node takes with all below it.</summary>
    public long Size { get; }

    /// <summary>The value of a leaf; null for a node with children.</summary>
    public object? Value { get; }

    /// <summary>In the order of their keys: whole numbers first, then text.</summary>
    public IReadOnlyDictionary<string, DataNode> Children => _children;

    public DataNode? Find(ReadOnlySpan<string> path)
    {
        var node = this;
        foreach (var key in path)
            if (!node._children.TryGetValue(key, out node))
                return null;
        return node;
    }

    /// <summary>The tree with another value at a path. Null deletes, and parents without children vanish too.</summary>
    public static DataNode? With(DataNode? root, ReadOnlySpan<string> path, DataNode? value)
    {
        if (path.Length == 0)
            return value;
        var old = root?._children.GetValueOrDefault(path[0]);
        var child = With(old, path[1..], value);
        if (ReferenceEquals(child, old))
            return root;
        var children = root?._children ?? None;
        children = child is null ? children.Remove(path[0]) : children.SetItem(path[0], child);
        var size = root is { Value: null } ? root.Size : NodeBytes;
        return children.Count == 0 ? null : new(children, size - SizeOf(path[0], old) + SizeOf(path[0], child));
    }

    /// <summary>A node from plain values: maps, lists, and what a leaf may hold.</summary>
    public static DataNode? FromValue(object? value) => value switch
    {
        null => null,
        bool or long or string => new(value),
        int number => new((long)number),
        double number when double.IsFinite(number) => new(value),
        float number when float.IsFinite(number) => new((double)number),
        IReadOnlyDictionary<string, object?> map => FromPairs(map),
        IReadOnlyList<object?> list => FromPairs(list.Select((item, i) => KeyValuePair.Create(i.ToString(CultureInfo.InvariantCulture), item))),
        _ => throw new FormatException($"The database can't hold this {value.GetType().Name}."),
    };

    public static DataNode? FromJson(string json)
    {
        try
        {
            using var document = JsonDocument.Parse(json, new JsonDocumentOptions { MaxDepth = Limits.ValueDepth });
            return FromValue(ToValue(document.RootElement));
        }
        catch (JsonException fault)
        {
            throw new FormatException($"This is no valid JSON: {fault.Message}");
        }
    }

    /// <summary>The node as plain values. Keys 0, 1, 2... without a gap are read as a list.</summary>
    public object? ToValue()
    {
        if (_children.Count == 0)
            return Value;
        var index = 0;
        if (_children.Keys.All(key => key == (index++).ToString(CultureInfo.InvariantCulture)))
            return _children.Values.Select(child => child.ToValue()).ToList();
        return _children.ToDictionary(pair => pair.Key, pair => pair.Value.ToValue());
    }

    public string ToJson()
    {
        using var stream = new MemoryStream();
        using (var writer = new Utf8JsonWriter(stream))
            Write(writer, ToValue());
        return Encoding.UTF8.GetString(stream.ToArray());
    }

    public static bool AreEqual(DataNode? a, DataNode? b) =>
        ReferenceEquals(a, b)
        || (a is not null && b is not null && Equals(a.Value, b.Value) && a._children.Count == b._children.Count
            && a._children.All(pair => b._children.TryGetValue(pair.Key, out var other) && AreEqual(pair.Value, other)));

    private static DataNode? FromPairs(IEnumerable<KeyValuePair<string, object?>> pairs)
    {
        var children = None.ToBuilder();
        foreach (var (key, value) in pairs)
        {
            DataPath.CheckKey(key);
            if (FromValue(value) is { } child)
                children[key] = child;
        }
        return children.Count == 0 ? null : new(children.ToImmutable(), NodeBytes + children.Sum(pair => SizeOf(pair.Key, pair.Value)));
    }

    private static long SizeOf(string key, DataNode? child) => child is null ? 0 : key.Length + child.Size;

    private static object? ToValue(JsonElement element) => element.ValueKind switch
    {
        JsonValueKind.Object => element.EnumerateObject().GroupBy(member => member.Name).ToDictionary(same => same.Key, same => ToValue(same.Last().Value)),
        JsonValueKind.Array => element.EnumerateArray().Select(ToValue).ToList(),
        JsonValueKind.String => element.GetString(),
        JsonValueKind.Number => element.TryGetInt64(out var whole) ? (object)whole : element.GetDouble(),
        JsonValueKind.True => true,
        JsonValueKind.False => false,
        _ => null,
    };

    private static void Write(Utf8JsonWriter writer, object? value)
    {
        switch (value)
        {
            case null:
                writer.WriteNullValue();
                break;
            case bool flag:
                writer.WriteBooleanValue(flag);
                break;
            case long number:
                writer.WriteNumberValue(number);
                break;
            case double number:
                writer.WriteNumberValue(number);
                break;
            case string text:
                writer.WriteStringValue(text);
                break;
            case List<object?> list:
                writer.WriteStartArray();
                foreach (var item in list)
                    Write(writer, item);
                writer.WriteEndArray();
                break;
            case Dictionary<string, object?> map:
                writer.WriteStartObject();
                foreach (var (key, item) in map)
                {
                    writer.WritePropertyName(key);
                    Write(writer, item);
                }
                writer.WriteEndObject();
                break;
        }
    }

    private static int CompareKeys(string? a, string? b)
    {
        var (aIsNumber, bIsNumber) = (int.TryParse(a, NumberStyles.None, CultureInfo.InvariantCulture, out var x),
            int.TryParse(b, NumberStyles.None, CultureInfo.InvariantCulture, out var y));
        if (aIsNumber != bIsNumber)
            return aIsNumber ? -1 : 1;
        var order = aIsNumber ? x.CompareTo(y) : 0;
        return order != 0 ? order : string.CompareOrdinal(a, b);
    }
}
