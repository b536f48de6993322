using System.Text.Json;
using System.Text.Json.Nodes;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Content;

/// <summary>Writes an asset as the text that <see cref="ContentLoader"/> reads.</summary>
public static class ContentWriter
{
    public static string Write(AssetObject asset)
    {
        var text = new JsonObject { [ContentFormat.Kind] = asset.GetType().Name };
        foreach (var (key, value) in JsonSerializer.SerializeToNode(asset, asset.GetType(), ContentFormat.Options)!.AsObject())
            text[key] = value?.DeepClone();
        return text.ToJsonString(ContentFormat.Options) + "\n";
    }
}
