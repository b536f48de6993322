using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Shows a skin as an animated 3D figure.</summary>
public sealed class SkinVisualizerUILoader : AbstractSkinUILoader
{
    public LiveFigure Figure = null!;

    /// <inheritdoc cref="LiveFigure.Scale"/>
    public float defaultScale = LiveFigure.DefaultScale;

    /// <summary>For single skins, or for all skins of a hero.</summary>
    public List<ScaleOverride> scaleOverrides = [];

    [Inject] public TelemetryService TelemetryService { get; set; } = null!;

    protected override void LoadUI_Internal(SkinDataAsset? skin)
    {
        var special = scaleOverrides.Find(entry => entry.asset == skin) ?? scaleOverrides.Find(entry => entry.asset == skin?.Hero);
        Figure.Scale = special?.scaleOverride ?? defaultScale;
        Figure.Show(skin == null ? null : ModelOf(skin));
        if (disableOnNull)
            SceneObject.SetActive(skin != null);
    }

    /// <summary>A skin without a rig of its own is shown as its base, or else as its hero.</summary>
    private SkinDataAsset? ModelOf(SkinDataAsset skin)
    {
        var record = skin.SkinData;
        foreach (var id in (ReadOnlySpan<string>)[skin.Guid, record.SkinBase, record.heroId])
        {
            if (GameDataManager.GetLockstepAssetByCatalogItem(id) is SkinDataAsset { GraphicPrefab: not null } model)
                return model;
        }
        var error = $"SkinVisualizerUILoader: Missing Character Visualizer with ID matching  SkinID: {record.SkinBase} or heroID: {record.heroId}. "
            + "Unable to show this visualizer";
        TelemetryService.WritePlayerEvent("UIError", new Dictionary<string, object?> { ["Error"] = error });
        return null;
    }

    /// <summary>The scale of one skin or hero.</summary>
    [Storable]
    public sealed class ScaleOverride
    {
        public HeroDataAsset? asset;
        public float scaleOverride = LiveFigure.DefaultScale;
    }
}
