using Thornmaw.Services;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Fills its part of a screen from a skin, or from the item or id that names one.</summary>
public abstract class AbstractSkinUILoader : InjectedLoader, ILockstepAssetUILoader<SkinDataAsset>, ICatalogItemUILoader
{
    /// <summary>Hides the object when it is given no skin.</summary>
    public bool disableOnNull;

    [Inject] public GameDataManager GameDataManager { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;

    public void LoadToUI(SkinDataAsset? skin) => WhenInjected(() => LoadUI_Internal(skin), skin != null);

    public void LoadToUI(CatalogItem? item) => LoadToUI(item?.ItemId);

    public void LoadToUI(string? itemId) =>
        WhenInjected(() => LoadUI_Internal(GameDataManager.GetLockstepAssetByCatalogItem(itemId) as SkinDataAsset), !string.IsNullOrEmpty(itemId));

    protected abstract void LoadUI_Internal(SkinDataAsset? skin);
}
