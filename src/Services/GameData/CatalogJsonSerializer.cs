using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Services;

/// <summary>Writes values as the custom data of a catalogue item, and merges such a text over them.</summary>
public interface IJsonSerializer<T> where T : class
{
    /// <summary>
    /// Keys that the text leaves out keep their values, and unknown ones are ignored. The asset is never touched, since a match may be
    /// reading it: the result is a changed copy, or the asset itself when nothing differs.
    /// </summary>
    /// <exception cref="JsonException">The text is malformed, or a value is of the wrong kind.</exception>
    /// <exception cref="ArgumentException">The asset is missing, or an enumeration has no such member.</exception>
    /// <exception cref="OverflowException">A number is too large for fixed point.</exception>
    T MergeLoad(T? asset, string? json);

    string ToJSON(T asset);
}

/// <summary>The serializer of one family of assets; <see cref="AssetSerializers"/> holds them all.</summary>
public sealed class CatalogJsonSerializer<T> : IJsonSerializer<T> where T : class
{
    private readonly JsonKeys _keys;
    private readonly string _missingMessage;
    private readonly JsonSerializerOptions _options;

    internal CatalogJsonSerializer(string missingMessage, bool isIndented, JsonKeys keys)
    {
        (_missingMessage, _keys) = (missingMessage, keys);
        _options = new() { WriteIndented = isIndented, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };
    }

    public T MergeLoad(T? asset, string? json) => (T)_keys.Merge(asset ?? throw new ArgumentException(_missingMessage), AssetSerializers.Parse(json));

    public string ToJSON(T asset) => ToJSON(asset, []);

    /// <summary>Whether the text has a key for the field.</summary>
    internal bool Covers(AssetField field) => _keys.Cover(field);

    /// <param name="more">Further keys, which are written after the asset's own.</param>
    public string ToJSON(T asset, JsonObject more)
    {
        var text = _keys.Write(asset);
        foreach (var (key, value) in more)
            text[key] = value?.DeepClone();
        return text.ToJsonString(_options);
    }
}
