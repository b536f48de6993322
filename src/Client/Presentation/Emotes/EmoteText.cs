using System.Text.Json;
using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Writes an emote's words into a text. The catalogue may choose words, colour and size of the letters, and nothing else.</summary>
public static class EmoteText
{
    /// <summary>Hides the text for all that is no emote.</summary>
    public static void Show(Text? label, CatalogItem? item)
    {
        label?.SceneObject.SetActive(item?.ItemClass == LoadoutConfig.Emote);
        if (label != null && item?.ItemClass == LoadoutConfig.Emote)
            Write(label, item);
    }

    public static void Write(Text label, CatalogItem emote)
    {
        label.Value = emote.DisplayName;
        if (emote.CustomData is not { Length: > 0 } json)
            return;
        try
        {
            using var look = JsonDocument.Parse(json);
            foreach (var field in look.RootElement.EnumerateObject())
                Apply(label, field.Name, field.Value);
        }
        catch (Exception exception) when (exception is JsonException or InvalidOperationException)
        {
            Log.Warning($"The emote '{emote.ItemId}' has no readable look: {exception.Message}");
        }
    }

    private static void Apply(Text label, string name, JsonElement value)
    {
        switch (name)
        {
            case "text" when value.ValueKind == JsonValueKind.String:
                label.Value = value.GetString()!;
                break;
            case "color" when value.ValueKind == JsonValueKind.String && Color.TryParse(value.GetString()!, out var colour):
                label.Color = colour;
                break;
            case "fontSize" when value.TryGetSingle(out var size):
                label.Size = Math.Clamp(size, 12, 64);
                break;
        }
    }
}
