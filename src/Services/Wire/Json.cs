using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Thornmaw.Services;

/// <summary>How records of accounts, catalogues and scripts are written: members by their own names, enumerations as numbers.</summary>
public static class Json
{
    private static readonly JsonSerializerOptions Options = new()
    {
        IncludeFields = true,
        MaxDepth = Limits.ValueDepth * 2,
        NumberHandling = JsonNumberHandling.AllowReadingFromString,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };

    private static readonly JsonSerializerOptions RequestOptions = new(Options) { RespectNullableAnnotations = true };
    private static readonly JsonSerializerOptions ContentOptions = new(Options)
    {
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        AllowDuplicateProperties = false,
    };

    /// <summary>Throws a <see cref="FormatException"/> for broken surrogate pairs, which a client may have sent.</summary>
    public static string Write<T>(T value)
    {
        try
        {
            return JsonSerializer.Serialize(value, Options);
        }
        catch (Exception fault) when (fault is JsonException or InvalidOperationException or ArgumentException)
        {
            throw new FormatException($"This can't be written: {fault.Message}", fault);
        }
    }

    /// <summary>A text that does not fit the record throws a <see cref="FormatException"/>.</summary>
    public static T? Read<T>(string json) => Read(json, typeof(T)) is T value ? value : default;

    /// <inheritdoc cref="Read{T}"/>
    public static object? Read(string json, Type type) => Read(json, type, Options);

    /// <summary>Reads what a client sent: a null is refused where the record allows none, and no text is an empty record.</summary>
    internal static T ReadRequest<T>(object? body) where T : class, new() => (body is string json ? (T?)Read(json, typeof(T), RequestOptions) : null) ?? new();

    /// <summary>Reads the game's own content files, in which an unknown field is an error, as it must be misspelt.</summary>
    /// <exception cref="JsonException">The text does not fit the record.</exception>
    public static object? ReadContent(string json, Type type) => JsonSerializer.Deserialize(json, type, ContentOptions);

    private static object? Read(string json, Type type, JsonSerializerOptions options)
    {
        try
        {
            return JsonSerializer.Deserialize(json, type, options);
        }
        catch (Exception fault) when (fault is JsonException or NotSupportedException)
        {
            throw new FormatException($"This is no {type.Name}: {fault.Message}", fault);
        }
    }
}
