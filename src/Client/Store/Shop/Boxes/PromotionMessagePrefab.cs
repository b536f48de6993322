using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Shows a promotion from the news. Its button leads to the promoted screen.</summary>
public sealed class PromotionMessagePrefab : MessagePrefab
{
    public SceneObject Modal = null!;
    public Text PackageContents = null!;
    public Text Price = null!;
    public Text PurchaseLabel = null!;
    public Text ExpireDate = null!;
    public Image Background = null!;
    public Image PromoGraphic = null!;
    public Image BurstPromoGraphic = null!;
    public Button ActionButton = null!;
    public Image Ability1 = null!;
    public Image Ability2 = null!;
    public Image Ability3 = null!;
    public SceneObject Ability1Go = null!;
    public SceneObject Ability2Go = null!;
    public SceneObject Ability3Go = null!;

    private PromotionMessageData _promotion = null!;

    [Inject] public SetElementVisibleSignal SetElementVisibleSignal { get; set; } = null!;
    [Inject] public WindowManager WindowManager { get; set; } = null!;
    [Inject] public SettingsScreenController SettingsScreen { get; set; } = null!;
    [Inject] public TelemetryService TelemetryService { get; set; } = null!;

    public override void SetData(MessageData messageData, Action<SceneObject> CloseMessage)
    {
        _promotion = (PromotionMessageData)messageData;
        Listen(ActionButton.OnClick, OnButtonClicked);
        Modal.SetActive(_promotion.IsModal);
        (PackageContents.Value, Price.Value) = (_promotion.Description, _promotion.PriceText);
        (PurchaseLabel.Value, ExpireDate.Value) = (_promotion.PurchaseLabel, _promotion.ExpireDate);
        Background.ShowPicture(_promotion.BackgroundImageSprite);
        PromoGraphic.ShowPicture(_promotion.PromoImageSprite);
        BurstPromoGraphic.ShowPicture(_promotion.BurstPromoSprite);
        ShowAbility(Ability1Go, Ability1, _promotion.Ability1);
        ShowAbility(Ability2Go, Ability2, _promotion.Ability2);
        ShowAbility(Ability3Go, Ability3, _promotion.Ability3);
        base.SetData(messageData, CloseMessage);
    }

    /// <summary>Whether the button has a screen to open.</summary>
    public static bool LeadsSomewhere(string screen, string subScreen) =>
        screen is "season" or "upgradestats" or "missions" || (screen == "store" && StorePage(subScreen) is not null);

    private static string? StorePage(string name) => name switch
    {
        "featured" => MenuElements.StoreFeatured,
        "gold gems" => MenuElements.StoreGoldAndGems,
        "season pass" => MenuElements.StoreSeasonPass,
        "watch ad" => MenuElements.StoreWatchAd,
        _ => null,
    };

    private static void ShowAbility(SceneObject holder, Image image, string? spriteName)
    {
        holder.SetActive(!string.IsNullOrEmpty(spriteName));
        if (holder.ActiveSelf)
            image.ShowPicture(Resources.Load<Sprite>(spriteName!));
    }

    private void OnButtonClicked()
    {
        TelemetryService.WritePlayerEvent("PromoAdClicked", new Dictionary<string, object?> { ["newsId"] = _promotion.NewsId });
        Action? open = _promotion.DestinationScreen switch
        {
            "store" => OpenStore,
            "season" => () => SetElementVisibleSignal.Dispatch(MenuElements.Season, true),
            "upgradestats" => () => SetElementVisibleSignal.Dispatch(MenuElements.UpgradeStats, true),
            "missions" => () => SetElementVisibleSignal.Dispatch(MenuElements.Missions, true),
            _ => null,
        };
        if (open is null)
            return;
        // The popup may have come over a page or the settings, which would stay above the promoted page.
        if (SettingsScreen.IsOpen)
        {
            SettingsScreen.View.controlMapper.Close();
            SettingsScreen.Hide();
        }
        SetElementVisibleSignal.Dispatch(MenuElements.UpgradeStats, false);
        WindowManager.HideAll();
        open();
        Back();
    }

    private void OpenStore()
    {
        WindowManager.WindowShow(MenuWindows.Store);
        SetElementVisibleSignal.Dispatch(MenuElements.LobbyScreen, false);
        if (StorePage(_promotion.DestinationSubScreen) is not { } page)
            Log.Error("Invalid DestinationSubScreen received from Backend");
        else
            SetElementVisibleSignal.Dispatch(page, true);
    }
}
