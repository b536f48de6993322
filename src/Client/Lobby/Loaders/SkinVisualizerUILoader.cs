using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Shows a skin as a living figure.</summary>
public sealed class SkinVisualizerUILoader : AbstractSkinUILoader
{
    public LiveFigure Figure = null!;

    [Inject] public TelemetryService TelemetryService { get; set; } = null!;

    protected override void LoadUI_Internal(SkinDataAsset? skin)
    {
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
}
