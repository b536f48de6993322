using System.Collections;
using System.Numerics;
using System.Text;
using System.Text.Json;

namespace Thornmaw.Engine;

/// <summary>
/// Stored fields as JSON: each field under its exact name, enumerations as numbers, vectors and colours as objects with a
/// letter for each part. References to objects are left out.
/// </summary>
public static class JsonFields
{
    private static readonly Dictionary<Type, string> Letters = new()
    {
        [typeof(Vector2)] = "xy",
        [typeof(Vector3)] = "xyz",
        [typeof(Vector4)] = "xyzw",
        [typeof(Quaternion)] = "xyzw",
        [typeof(Color)] = "rgba",
    };

    public static string Write(object source, bool indented = false)
    {
        using var stream = new MemoryStream();
        using (var writer = new Utf8JsonWriter(stream, new() { Indented = indented }))
            WriteObject(writer, source);
        return Encoding.UTF8.GetString(stream.ToArray());
    }

    /// <summary>
    /// Sets the fields that the text names and leaves the others alone; unknown names are passed over. A list gets as many
    /// elements as the text has. An empty text changes nothing, and a malformed one throws before anything has changed.
    /// </summary>
    /// <exception cref="JsonException">The text is no JSON, or a value does not fit its field.</exception>
    public static void Overwrite(object target, string? json)
    {
        if (string.IsNullOrWhiteSpace(json))
            return;
        using var document = JsonDocument.Parse(json, new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip });
        ReadObject(target, document.RootElement);
    }

    private static void WriteObject(Utf8JsonWriter writer, object source)
    {
        (source as IStorageCallbacks)?.OnBeforeSerialize();
        writer.WriteStartObject();
        foreach (var member in StoredType.Of(source.GetType()).Members)
        {
            if (member.Form.Kind == StoredKind.Reference || member.Form.Item?.Kind == StoredKind.Reference)
                continue;
            writer.WritePropertyName(member.Name);
            WriteValue(writer, member.Form, member.Get(source));
        }
        writer.WriteEndObject();
    }

    private static void WriteValue(Utf8JsonWriter writer, StoredForm form, object? value)
    {
        if (value is null)
        {
            writer.WriteNullValue();
        }
        else if (form.Kind == StoredKind.Nested)
        {
            WriteObject(writer, value);
        }
        else if (form.Kind == StoredKind.List)
        {
            writer.WriteStartArray();
            foreach (var item in (IList)value)
                WriteValue(writer, form.Item!, item);
            writer.WriteEndArray();
        }
        else if (Letters.TryGetValue(form.Type, out var letters))
        {
            var parts = Parts(value);
            writer.WriteStartObject();
            for (var i = 0; i < letters.Length; i++)
                writer.WriteNumber(letters.AsSpan(i, 1), parts[i]);
            writer.WriteEndObject();
        }
        else
        {
            switch (value)
            {
                case bool flag:
                    writer.WriteBooleanValue(flag);
                    break;
                case Enum member:
                    writer.WriteNumberValue(Convert.ToInt64(member));
                    break;
                case float number:
                    writer.WriteNumberValue(number);
                    break;
                case double number:
                    writer.WriteNumberValue(number);
                    break;
                case byte or int or long:
                    writer.WriteNumberValue(Convert.ToInt64(value));
                    break;
                default:
                    writer.WriteStringValue(ValueText.Write(value));
                    break;
            }
        }
    }

    private static void ReadObject(object target, JsonElement json)
    {
        if (json.ValueKind != JsonValueKind.Object)
            throw new JsonException($"A {target.GetType().Name} must be a JSON object, not {json.GetRawText()}.");
        (target as IStorageCallbacks)?.OnBeforeSerialize();
        foreach (var member in StoredType.Of(target.GetType()).Members)
        {
            if (!json.TryGetProperty(member.Name, out var value) || member.Form.Kind == StoredKind.Reference)
                continue;
            try
            {
                var read = ReadValue(member.Form, value, member.Get(target));
                if (member.CanSet)
                    member.Set(target, read);
            }
            catch (Exception exception) when (exception is InvalidOperationException or FormatException)
            {
                throw new JsonException($"{target.GetType().Name}.{member.Name} cannot be {value.GetRawText()}.", exception);
            }
        }
        (target as IStorageCallbacks)?.OnAfterDeserialize();
    }

    private static object? ReadValue(StoredForm form, JsonElement json, object? current)
    {
        if (json.ValueKind == JsonValueKind.Null)
            return form.Type.IsValueType ? current : null;
        switch (form.Kind)
        {
            case StoredKind.Nested:
                var nested = current ?? Activator.CreateInstance(form.Type, nonPublic: true)!;
                ReadObject(nested, json);
                return nested;
            case StoredKind.List:
                return ReadList(form, json, current as IList);
        }
        if (Letters.TryGetValue(form.Type, out var letters))
        {
            var parts = Parts(current ?? Activator.CreateInstance(form.Type)!);
            for (var i = 0; i < letters.Length; i++)
                if (json.TryGetProperty(letters.AsSpan(i, 1), out var part))
                    parts[i] = part.GetSingle();
            return Join(form.Type, parts);
        }
        if (form.Type.IsEnum)
            return json.ValueKind == JsonValueKind.String ? ValueText.Read(form.Type, json.GetString()!) : Enum.ToObject(form.Type, json.GetInt64());
        if (form.Type == typeof(bool))
            return json.GetBoolean();
        // Numbers written with a fraction are cut, as by every other conversion to a whole number.
        if (json.ValueKind == JsonValueKind.Number && form.Type.IsPrimitive)
        {
            if (form.Type == typeof(float))
                return json.GetSingle();
            if (form.Type == typeof(double))
                return json.GetDouble();
            return Convert.ChangeType(json.TryGetInt64(out var whole) ? whole : (long)json.GetDouble(), form.Type);
        }
        return ValueText.Read(form.Type, json.GetString()!);
    }

    private static IList ReadList(StoredForm form, JsonElement json, IList? current)
    {
        var count = json.GetArrayLength();
        var list = form.Type.IsArray ? Array.CreateInstance(form.Item!.Type, count) : (IList)Activator.CreateInstance(form.Type)!;
        for (var i = 0; i < count; i++)
        {
            var item = ReadValue(form.Item!, json[i], current is not null && i < current.Count ? current[i] : null);
            if (form.Type.IsArray)
                list[i] = item;
            else
                list.Add(item);
        }
        return list;
    }

    private static float[] Parts(object value) => value switch
    {
        Vector2 v => [v.X, v.Y],
        Vector3 v => [v.X, v.Y, v.Z],
        Vector4 v => [v.X, v.Y, v.Z, v.W],
        Quaternion q => [q.X, q.Y, q.Z, q.W],
        Color c => [c.R, c.G, c.B, c.A],
        _ => throw new InvalidOperationException($"{value.GetType().Name} has no parts."),
    };

    private static object Join(Type type, float[] parts) =>
        type == typeof(Vector2) ? new Vector2(parts)
        : type == typeof(Vector3) ? new Vector3(parts)
        : type == typeof(Vector4) ? new Vector4(parts)
        : type == typeof(Quaternion) ? new Quaternion(parts[0], parts[1], parts[2], parts[3])
        : new Color(parts[0], parts[1], parts[2], parts[3]);
}
