using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Content;

/// <summary>
/// How assets are written as JSON: an object whose keys are the asset's fields. Numbers are decimals, links and
/// enumerations are names, and a point is [x, y] or {"x": 1, "y": 2}.
/// </summary>
internal static class ContentFormat
{
    /// <summary>The key that tells an asset's class.</summary>
    public const string Kind = "kind";

    public static readonly JsonDocumentOptions Document = new()
    {
        AllowTrailingCommas = true,
        CommentHandling = JsonCommentHandling.Skip,
        AllowDuplicateProperties = false,
    };

    public static readonly JsonSerializerOptions Options = new()
    {
        IncludeFields = true,
        IgnoreReadOnlyProperties = true,
        PropertyNameCaseInsensitive = true,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        WriteIndented = true,
        Converters = { new NumberConverter(), new Point2Converter(), new Point3Converter(),
            new ShapeConverter(), new LinkConverter(), new JsonStringEnumConverter() },
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { LeaveOutIdentity, NameLayers, FillLists, LeaveOutDefaults } },
    };

    /// <summary>Leaves out an asset's name, which comes from its file, and its number and computed values, set later.</summary>
    private static void LeaveOutIdentity(JsonTypeInfo type)
    {
        if (!type.Type.IsAssignableTo(typeof(AssetObject)))
            return;
        for (var i = type.Properties.Count - 1; i >= 0; i--)
        {
            if (type.Properties[i].Set == null || type.Properties[i].Name is nameof(AssetObject.Guid) or nameof(AssetObject.Name))
                type.Properties.RemoveAt(i);
        }
    }

    /// <summary>The physics know a layer by its number only; people write its name.</summary>
    private static void NameLayers(JsonTypeInfo type)
    {
        if (type.Type != typeof(StaticCollider))
            return;
        foreach (var property in type.Properties)
        {
            if (property.Name == nameof(StaticCollider.Layer))
                property.CustomConverter = new LayerConverter();
        }
    }

    /// <summary>A list that the text leaves out is empty, not null, also in structs, which have no initial values.</summary>
    private static void FillLists(JsonTypeInfo type)
    {
        if (type.Kind != JsonTypeInfoKind.Object || type.CreateObject is not { } create)
            return;
        var missing = type.Type.GetFields(BindingFlags.Public | BindingFlags.Instance)
            .Where(field => field.FieldType.IsArray && field.GetValue(create()) == null)
            .ToDictionary(field => field, field => Array.CreateInstance(field.FieldType.GetElementType()!, 0));
        if (missing.Count == 0)
            return;
        type.CreateObject = () =>
        {
            var created = create();
            foreach (var (field, empty) in missing)
                field.SetValue(created, empty);
            return created;
        };
    }

    /// <summary>Writes only what differs from a new object, so that written files stay short.</summary>
    private static void LeaveOutDefaults(JsonTypeInfo type)
    {
        if (type.Kind != JsonTypeInfoKind.Object || type.CreateObject == null)
            return;
        var fresh = new Lazy<object>(type.CreateObject);
        foreach (var property in type.Properties.Where(property => property.Get != null))
        {
            var get = property.Get!;
            property.ShouldSerialize = (_, value) => !(Equals(value, get(fresh.Value)) || value is ICollection { Count: 0 });
        }
    }

    private sealed class NumberConverter : JsonConverter<FP>
    {
        public override FP Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) => ReadNumber(ref reader);

        public override void Write(Utf8JsonWriter writer, FP value, JsonSerializerOptions options) =>
            writer.WriteRawValue(value.ToString("0.################", CultureInfo.InvariantCulture));
    }

    private sealed class Point2Converter : JsonConverter<FPVector2>
    {
        public override FPVector2 Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
        {
            var numbers = ReadPoint(ref reader, 2);
            return new FPVector2(numbers[0], numbers[1]);
        }

        public override void Write(Utf8JsonWriter writer, FPVector2 value, JsonSerializerOptions options) =>
            writer.WriteRawValue($"[{value.X}, {value.Y}]");
    }

    private sealed class Point3Converter : JsonConverter<FPVector3>
    {
        public override FPVector3 Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
        {
            var numbers = ReadPoint(ref reader, 3);
            return new FPVector3(numbers[0], numbers[1], numbers[2]);
        }

        public override void Write(Utf8JsonWriter writer, FPVector3 value, JsonSerializerOptions options) =>
            writer.WriteRawValue($"[{value.X}, {value.Y}, {value.Z}]");
    }

    // These read token by token: with a nested call of the serializer, errors would lose their position in the file.

    private static FP ReadNumber(ref Utf8JsonReader reader) =>
        reader.TokenType == JsonTokenType.Number && reader.TryGetDecimal(out var exact)
            && FP.TryParse(exact.ToString(CultureInfo.InvariantCulture), out var value)
            ? value
            : throw new JsonException("a number is needed here");

    private static FP[] ReadPoint(ref Utf8JsonReader reader, int size)
    {
        string[] axes = ["x", "y", "z"];
        var numbers = new FP[size];
        var isList = reader.TokenType == JsonTokenType.StartArray;
        if (!isList && reader.TokenType != JsonTokenType.StartObject)
            throw new JsonException($"a point of {size} numbers is needed here");
        var read = 0;
        for (reader.Read(); reader.TokenType is not (JsonTokenType.EndArray or JsonTokenType.EndObject); reader.Read(), read++)
        {
            var axis = read;
            if (!isList)
            {
                axis = Array.IndexOf(axes, reader.GetString()!.ToLowerInvariant());
                reader.Read();
            }

            if (axis < 0 || axis >= size)
                throw new JsonException($"a point of {size} numbers is needed here");
            numbers[axis] = ReadNumber(ref reader);
        }

        return read == size || !isList ? numbers : throw new JsonException($"a point of {size} numbers is needed here");
    }

    private sealed class LayerConverter : JsonConverter<int>
    {
        private static readonly Dictionary<string, int> Names = typeof(Layers).GetFields()
            .Where(field => field.IsLiteral && field.Name != nameof(Layers.All))
            .ToDictionary(field => field.Name, field => (int)field.GetRawConstantValue()!);

        public override int Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            reader.TokenType == JsonTokenType.String && Names.TryGetValue(reader.GetString()!, out var layer)
                ? layer
                : throw new JsonException($"one of these layers is needed here: {string.Join(", ", Names.Keys)}");

        public override void Write(Utf8JsonWriter writer, int value, JsonSerializerOptions options) =>
            writer.WriteStringValue(Names.First(name => name.Value == value).Key);
    }

    /// <summary>A shape is the radius of a circle, the [width, depth] of a box, or an object that says it in full.</summary>
    private sealed class ShapeConverter : JsonConverter<ShapeConfig>
    {
        public override ShapeConfig? Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
        {
            switch (reader.TokenType)
            {
                case JsonTokenType.Number:
                    return ShapeConfig.Circle(ReadNumber(ref reader));
                case JsonTokenType.StartArray:
                    var size = ReadPoint(ref reader, 2);
                    return ShapeConfig.Box(size[0], size[1]);
            }

            var full = JsonSerializer.Deserialize<Full>(ref reader, options)!;
            return new ShapeConfig { Kind = full.ColliderType, Polygon = full.PolygonCollider, CircleRadius = full.CircleRadius, BoxExtents = full.BoxExtents };
        }

        public override void Write(Utf8JsonWriter writer, ShapeConfig value, JsonSerializerOptions options) => JsonSerializer.Serialize(
            writer,
            new Full { ColliderType = value.Kind, PolygonCollider = value.Polygon, CircleRadius = value.CircleRadius, BoxExtents = value.BoxExtents },
            options);

        private sealed class Full
        {
            public ShapeKind ColliderType;
            public string? PolygonCollider;
            public FP CircleRadius;
            public FPVector2 BoxExtents;
        }
    }

    /// <summary>A link is written as the name of the asset that it leads to.</summary>
    private sealed class LinkConverter : JsonConverterFactory
    {
        public override bool CanConvert(Type type) => type.IsValueType && type.IsAssignableTo(typeof(IAssetLink));

        public override JsonConverter CreateConverter(Type type, JsonSerializerOptions options) =>
            (JsonConverter)Activator.CreateInstance(typeof(Of<>).MakeGenericType(type))!;

        private sealed class Of<T> : JsonConverter<T> where T : struct, IAssetLink
        {
            public override T Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
                reader.TokenType == JsonTokenType.String
                    ? (T)Activator.CreateInstance(typeof(T), reader.GetString())!
                    : throw new JsonException("the name of an asset is needed here");

            public override void Write(Utf8JsonWriter writer, T value, JsonSerializerOptions options) => writer.WriteStringValue(value.Guid);
        }
    }
}
