using System.Diagnostics.CodeAnalysis;
using Corvane.AssetBundles;
using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>A hero's outfit. The hero is its own plain skin; all others take its stats when they are baked.</summary>
public sealed class SkinDataAsset : HeroDataAsset
{
    /// <summary>The path of the rig's template: body, animator, attach points.</summary>
    public string Rig = "";

    /// <summary>The body that replaces the rig's own; empty to keep that.</summary>
    public string Body = "";

    public Skin SkinData
    {
        get => field ??= AssetSerializers.Skins.MergeLoad(new Skin(), Looks.ShippedTexts.Describe(Guid).CustomData);
        private set;
    }

    /// <summary>The rig. It is loaded when it is first shown, or every sign-in would wait for all heroes.</summary>
    public SceneObject? GraphicPrefab =>
        field ??= Rig == "" ? null : Resources.Load<SceneObject>(Rig)
            ?? throw new InvalidDataException($"looks/{Name}.xml, Rig: there is no template '{Rig}'.");

    public HeroDataAsset? Hero => Looks.Wrapper(SkinData.heroId) as HeroDataAsset;

    /// <summary>Whether players can own it.</summary>
    public bool IsOffered => CatalogItem.ItemClass == LoadoutConfig.Skin;

    public Sprite? SkinSprite_256 => Portrait;
    public Sprite? SkinSprite_128 => Portrait;
    public Sprite? MapSprite_128 => Portrait;

    /// <summary>The skin's full-length picture.</summary>
    public Sprite? storeCard => field ??= ResourceLoaderService.Load<Sprite>($"portraits/full/{Guid}") ?? Portrait;

    /// <summary>The catalogue's picture, or the game's own if the catalogue no longer offers the skin.</summary>
    private Sprite? Portrait => Picture ?? ResourceLoaderService.Load<Sprite>($"portraits/{Guid}");

    private bool IsPlain => Settings is not Simulation.SkinData;

    /// <summary>The text is the skin's record; that of a plain skin holds the hero's stats too.</summary>
    public override void JsonOverwrite(string? json)
    {
        // Before the record, so that a faulty record doesn't cost the hero its stats: the server does the same.
        if (IsPlain)
            base.JsonOverwrite(json);
        SkinData = AssetSerializers.Skins.MergeLoad(SkinData, json);
    }

    public override string ToJSON()
    {
        var record = AssetSerializers.Skins.ToJSON(SkinData);
        return IsPlain ? StatsToJSON(AssetSerializers.Parse(record)) : record;
    }

    /// <summary>Takes the hero's present values, then the skin's own override.</summary>
    public void BakeStats()
    {
        var hero = Hero;
        if (hero == null)
            Log.Warning("SkinDataAsset could not find the character Template to bake from, baking from an empty Template");
        MatchContent.Change(AssetSerializers.Bake(Settings, hero?.Settings, SkinData));
        sizeCategory = hero?.sizeCategory ?? sizeCategory;
        TakeSizeCategory(SkinData.skinOverrideJson.Replace("\\", ""));
    }

    /// <summary>The skin's own lines come first, and an empty pack of its own silences the hero's.</summary>
    public override bool TryGetVoice(string voiceID, [NotNullWhen(true)] out AudioClip? clip)
    {
        if (base.TryGetVoice(voiceID, out clip))
            return true;
        if (voicePack.TryGetValue(voiceID, out var own))
        {
            Log.Information(own.pack.Length == 0 ? "overriding with empty skin voice pack" : "skin has empty voice pack");
            if (own.pack.Length == 0)
                return false;
        }
        return !IsPlain && Hero is { } hero && hero != this && hero.TryGetVoice(voiceID, out clip);
    }
}
