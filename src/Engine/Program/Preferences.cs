using System.Text.Json;
using System.Text.Json.Nodes;

namespace Thornmaw.Engine;

/// <summary>
/// Small values that outlive the program, in one JSON file of the player's folder. What is set is written at the start of
/// the next frame, or at once by <see cref="Save"/>.
/// </summary>
public static class Preferences
{
    private static readonly JsonSerializerOptions Readable = new() { WriteIndented = true };
    private static JsonObject? _values;
    private static bool _changed;

    private static string File => Path.Combine(Application.PersistentFolder, "preferences.json");

    private static JsonObject Values => _values ??= Read();

    public static bool Has(string key) => Values.ContainsKey(key);

    public static int GetInt(string key, int otherwise = 0) => Get(key, otherwise);

    public static float GetFloat(string key, float otherwise = 0) => Get(key, otherwise);

    public static string GetString(string key, string otherwise = "") => Get(key, otherwise);

    public static void SetInt(string key, int value) => Set(key, value);

    public static void SetFloat(string key, float value) => Set(key, value);

    public static void SetString(string key, string value) => Set(key, value);

    public static void Delete(string key)
    {
        if (Values.Remove(key))
            Change();
    }

    /// <summary>Writes changes now. The old file stays whole until the new one is complete.</summary>
    public static void Save()
    {
        if (!_changed)
            return;
        try
        {
            var draft = $"{File}.{Environment.ProcessId}.new";
            System.IO.File.WriteAllText(draft, Values.ToJsonString(Readable));
            System.IO.File.Move(draft, File, overwrite: true);
            _changed = false;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The settings could not be stored in {File}: {exception.Message}");
        }
    }

    /// <summary>Makes the next use read the file again.</summary>
    internal static void Forget()
    {
        _values = null;
        _changed = false;
    }

    // A value of another type counts as missing, as one from an older version may be.
    private static T Get<T>(string key, T otherwise) =>
        Values[key] is JsonValue value && value.TryGetValue(out T? found) ? found : otherwise;

    private static void Set<T>(string key, T value)
    {
        // Kept in the form in which the file will be read: a whole number that is set here must also be found as a float.
        Values[key] = JsonSerializer.SerializeToNode(JsonSerializer.SerializeToElement(value));
        Change();
    }

    private static void Change()
    {
        _changed = true;
        GameLoop.Post(Save);
    }

    private static JsonObject Read()
    {
        if (!System.IO.File.Exists(File))
            return [];
        try
        {
            return JsonNode.Parse(System.IO.File.ReadAllText(File)) as JsonObject ?? throw new JsonException("it holds no object");
        }
        catch (JsonException exception)
        {
            var aside = File + ".broken";
            System.IO.File.Move(File, aside, overwrite: true);
            Log.Warning($"{File} cannot be read ({exception.Message}). It is kept as {aside}; all settings start anew.");
            return [];
        }
    }
}
