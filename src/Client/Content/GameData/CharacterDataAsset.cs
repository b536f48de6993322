using System.Diagnostics.CodeAnalysis;
using System.Text.Json.Nodes;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;
using ZindleTools.Collections;

namespace Thornmaw.Client;

/// <summary>How a character looks and sounds.</summary>
public class CharacterDataAsset : CatalogAsset<CharacterData>
{
    public VoicePackMap voicePack = new();

    /// <summary>The folder of the voice lines that the pack lacks. Each is synthesised when it is first played.</summary>
    public string voiceFolder = "";

    /// <summary>The character's size class, by which its effects are sized: "small", "medium" or "large".</summary>
    public string sizeCategory = "medium";

    protected override IJsonSerializer<CharacterData> Serializer => AssetSerializers.Characters;

    public override void JsonOverwrite(string? json)
    {
        base.JsonOverwrite(json);
        TakeSizeCategory(json);
    }

    public override string ToJSON() => StatsToJSON([]);

    /// <summary>A random one of the lines for an occasion.</summary>
    public virtual bool TryGetVoice(string voiceID, [NotNullWhen(true)] out AudioClip? clip)
    {
        if (voicePack.TryGetValue(voiceID, out var voices))
            clip = voices.pack.Length > 0 ? voices.pack[Dice.Range(0, voices.pack.Length)] : null;
        else
            clip = voiceFolder == "" ? null : Resources.Load<AudioClip>($"{voiceFolder}/{voiceID}");
        return clip != null;
    }

    protected void TakeSizeCategory(string? json) => sizeCategory = AssetSerializers.Parse(json)[nameof(sizeCategory)]?.ToString() ?? sizeCategory;

    protected string StatsToJSON(JsonObject more)
    {
        more.Insert(0, nameof(sizeCategory), sizeCategory);
        return AssetSerializers.Characters.ToJSON(Settings, more);
    }
}

/// <summary>The lines that a character may say on one occasion.</summary>
[Storable]
public sealed class VoicePack
{
    public AudioClip?[] pack = [];
}

/// <summary>A character's lines by occasion.</summary>
public sealed class VoicePackMap : SerializableDictionary<string, VoicePack>;
