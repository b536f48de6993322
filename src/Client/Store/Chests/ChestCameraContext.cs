using Corvane.Bloomet.Context;
using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.signal;

namespace Thornmaw.Client;

/// <summary>Offers the 3D chest, its services and its signals to all contexts, which share them.</summary>
public sealed class ChestCameraContext : ContextPlugin
{
    public const string IconMapName = "ChestIconMap";
    public const string ChestMapName = "ChestMap";
    public const string CameraName = "ChestCamera";
    public const string TextureName = "ChestRenderTexture";

    /// <summary>Shown for items other than skins, which have no rarity of their own.</summary>
    private const int PlainItemRarity = 1;

    private const int TextureSize = 256;

    public RewardIconDictionary chestIconMap = new();
    public AnimatorDictionary chestMap = new();
    public Camera chestCamera = null!;

    public override Promise BindComponents(StandardContext context)
    {
        var binder = context.InjectionBinder;
        binder.Bind<AnimatorDictionary>().ToValue(chestMap).ToName(ChestMapName).CrossContext();
        binder.Bind<RewardIconDictionary>().ToValue(chestIconMap).ToName(IconMapName).CrossContext();
        binder.Bind<Camera>().ToValue(chestCamera).ToName(CameraName).CrossContext();
        // The camera draws into it until a picture on a screen brings a texture of its own size.
        binder.Bind<RenderTexture>().ToValue(chestCamera.Target = new RenderTexture(TextureSize, TextureSize)).ToName(TextureName).CrossContext();
        var proxy = new ChestProxyService(chestMap);
        binder.Bind<IChestAnimator>().ToValue(proxy).CrossContext();
        binder.Bind<IChestScreenHoster>().ToValue(proxy).CrossContext();
        binder.Bind<IChestScreenService>().ToValue(proxy).CrossContext();
        binder.Bind<IRewardItemService>().To<RewardItemProxyService>().ToSingleton().CrossContext();
        binder.Bind<ChestRequests>().ToSingleton().CrossContext();
        Share<SetRewardScreenVisibleSignal>();
        Share<SetRewardChestVisibleSignal>();
        Share<OnRequestChestSuccessSignal>();
        Share<ShowChestRewardItemsSignal>();
        Share<OnRequestChestErrorSignal>();
        context.MediationBinder!.Bind<ChestRewardView>().To<ChestRewardMediator>();
        Listen(PromiseCloudScript.OnGetCatalog, AddItems, Until.Destroyed);
        return base.BindComponents(context);

        void Share<TSignal>() where TSignal : BaseSignal => binder.Bind<TSignal>().ToSingleton().CrossContext();
    }

    public override void UnbindComponents(StandardContext context)
    {
        var binder = context.InjectionBinder;
        binder.Unbind<AnimatorDictionary>(ChestMapName);
        binder.Unbind<RewardIconDictionary>(IconMapName);
        binder.Unbind<Camera>(CameraName);
        binder.Unbind<RenderTexture>(TextureName);
        binder.Unbind<IChestAnimator>();
        binder.Unbind<IChestScreenHoster>();
        binder.Unbind<IChestScreenService>();
        binder.Unbind<IRewardItemService>();
        binder.Unbind<ChestRequests>();
        binder.Unbind<SetRewardScreenVisibleSignal>();
        binder.Unbind<SetRewardChestVisibleSignal>();
        binder.Unbind<OnRequestChestSuccessSignal>();
        binder.Unbind<ShowChestRewardItemsSignal>();
        binder.Unbind<OnRequestChestErrorSignal>();
        context.MediationBinder!.Unbind<ChestRewardView>();
    }

    // The server's catalogue of goods has every item that can be granted, so all of them get a name and a picture here.
    private void AddItems(string? catalogName, CatalogResult result)
    {
        if (catalogName is not (null or "" or Shop.MainCatalog))
            return;
        foreach (var item in result.Catalog)
        {
            var skin = Looks.Wrapper(item.ItemId) as SkinDataAsset;
            var rarity = skin is null ? PlainItemRarity : (int)skin.SkinData.Rarity;
            chestIconMap[item.ItemId] = new()
            {
                rewardID = item.ItemId,
                displayName = item.DisplayName,
                description = item.Description,
                itemClass = skin is not null ? $"{RarityLight.NameOf(rarity)} skin" : item.ItemClass == "LoadingScreen" ? "Loading screen" : item.ItemClass,
                rarity = rarity,
                RewardIcon = item.LoadPicture(),
                demoImage = skin?.storeCard,
                amount = 1,
            };
        }
    }
}
