using System.Reflection;
using System.Text.Json;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Client;

/// <summary>Reads the server's key/value data into a record whose field names are the keys.</summary>
internal static class KeyValueRecord
{
    /// <summary>
    /// Makes a new record: an absent key gives its field's default. A value that does not fit its field is logged and
    /// the field stays as in <paramref name="stored"/>, so that one bad key cannot lock a player out.
    /// </summary>
    public static T Read<T>(IEnumerable<(string Key, string Text)> values, T stored) where T : class, new()
    {
        var record = new T();
        foreach (var (key, text) in values)
        {
            if (typeof(T).GetField(key, BindingFlags.Public | BindingFlags.Instance) is not { } field)
                continue;
            try
            {
                // An empty text means "not set", which only a text field can hold.
                if (field.FieldType == typeof(string) || text.Length > 0)
                    field.SetValue(record, Parse(text, field.FieldType));
            }
            catch (FormatException fault)
            {
                Log.Error($"'{key}' of {typeof(T).Name} cannot be read and keeps its value. {fault.Message}");
                field.SetValue(record, field.GetValue(stored));
            }
        }
        return record;
    }

    /// <summary>The faults in a file's values, each of which needs a field of the record that can hold it.</summary>
    /// <param name="place">The path of the values in the file, with a dot at its end; empty if they are the whole file.</param>
    public static IEnumerable<ContentFault> FaultsOf<T>(string file, string place, Dictionary<string, string> values)
    {
        foreach (var (key, text) in values)
            if (typeof(T).GetField(key, BindingFlags.Public | BindingFlags.Instance) is not { } field)
                yield return new(file, place + key, "Nobody reads this setting.");
            else if (text.Length > 0 && MistakeIn(text, field.FieldType) is { } mistake)
                yield return ContentFault.Of(file, mistake, place + key);
    }

    private static JsonException? MistakeIn(string text, Type type)
    {
        try
        {
            Parse(text, type);
            return null;
        }
        catch (FormatException fault) when (fault.InnerException is JsonException mistake)
        {
            return mistake;
        }
    }

    private static object? Parse(string text, Type type)
    {
        // A version such as "1" or "1.5" is a text, although it would parse as a number.
        if (type == typeof(string) && !text.StartsWith('"'))
            return text;
        return Json.Read(IsJson(text) ? text : Json.Write(text), type);
    }

    private static bool IsJson(string text)
    {
        try
        {
            JsonDocument.Parse(text).Dispose();
            return true;
        }
        catch (JsonException)
        {
            return false;
        }
    }
}
