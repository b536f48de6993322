using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Turns the store's pages for its tabs and for other screens, and lists the episodes.</summary>
public sealed class StoreMediator : WindowMediator, IOnShow, IOnHide
{
    /// <summary>The store of the episodes, all of which are listed.</summary>
    public const string EpisodeStore = "episodes";

    private bool _isShown;
    private bool _hasSkin;

    [Inject] public StoreView View { get; set; } = null!;
    [Inject] public Shop Shop { get; set; } = null!;
    [Inject] public ShopService ShopService { get; set; } = null!;
    [Inject] public WindowManager WindowManager { get; set; } = null!;
    [Inject] public SetElementVisibleSignal SetElementVisibleSignal { get; set; } = null!;
    [Inject] public SkinSelectSignal SkinSelectSignal { get; set; } = null!;
    [Inject] public PositionCharacterSignal PositionCharacterSignal { get; set; } = null!;

    private Toggle[] Tabs => [View.FeaturedWindow, View.HeroesWindow, View.GoldGemsWindow, View.SeasonPassWindow, View.WatchAdWindow];

    public void OnShowWindow()
    {
        _isShown = true;
        Shop.GetItems(Shop.MainCatalog);
        SkinSelectSignal.Dispatch(null);
        View.WindowGroup.ChangeState(Array.Find(Tabs, static tab => tab.IsOn));
        PopulateEpisodes(true);
    }

    public void OnHideWindow() => _isShown = false;

    public void PopulateEpisodes(bool refetch)
    {
        if (!refetch)
            return;
        foreach (var entry in View.EpisodesRoot.Children.ToArray())
            entry.SceneObject.Destroy();
        var episodes = (ShopService.IsClosed(EpisodeStore) ? null : ShopService.GetStoreItems(EpisodeStore)) ?? [];
        View.EpisodesCaption.SetActive(episodes.Count > 0);
        foreach (var offer in episodes.Values)
        {
            if (offer.Item is { } item)
                View.EpisodePrefab.Instantiate(View.EpisodesRoot).Show(item);
        }
    }

    protected override void OnRegister()
    {
        Listen(SetElementVisibleSignal, OnSetElementVisible, Until.Destroyed);
        Listen(SkinSelectSignal, OnSkinSelected, Until.Destroyed);
        Listen(View.BackButton.OnClick, OnBackClicked, Until.Destroyed);
        Listen(Shop.OnGetStore, offers => PopulateEpisodes(_isShown && offers is [{ StoreId: EpisodeStore }, ..]), Until.Destroyed);
        foreach (var tab in Tabs)
            Listen(tab.OnValueChanged, on => OnTabChanged(tab, on), Until.Destroyed);
    }

    // Selects a first skin on the heroes' page, so that its preview isn't empty. The cards may arrive after the page opens.
    protected override void OnLateFrame()
    {
        if (!_isShown || _hasSkin || !View.HeroesWindow.IsOn)
            return;
        var cards = View.HeroCards.SceneObject.GetComponentsInChildren<StoreHeroCardView>();
        (cards.Find(static card => card is { m_skinAsset: not null, IsOwned: false }) ?? cards.Find(static card => card.m_skinAsset is not null))?.OnClick();
    }

    private void OnBackClicked() => SkinSelectSignal.Dispatch(null);

    private void OnTabChanged(Toggle tab, bool on)
    {
        if (!on)
            return;
        SkinSelectSignal.Dispatch(null);
        View.ShowFeature(tab == View.FeaturedWindow);
        View.WindowGroup.ChangeState(tab);
    }

    private void OnSetElementVisible(string element, bool show)
    {
        var (tab, page) = element switch
        {
            MenuElements.StoreFeatured => (View.FeaturedWindow, "storeFeatured"),
            MenuElements.StoreGoldAndGems => (View.GoldGemsWindow, "storeGoldGems"),
            MenuElements.StoreSeasonPass => (View.SeasonPassWindow, "storeSeasonPass"),
            MenuElements.StoreWatchAd => (View.WatchAdWindow, "storeWatchAd"),
            MenuElements.StoreHeroes => (View.HeroesWindow, "storeHeroes"),
            _ => (null, null),
        };
        if (tab is not null)
        {
            Log.Information($"OnElemVisible {page}");
            _SetWindowAndSubWindowVisibility(tab, show);
        }
        else if (element == MenuElements.UpgradeStats && show)
        {
            WindowManager.WindowHide(MenuWindows.Store);
        }
    }

    private void _SetWindowAndSubWindowVisibility(Toggle tab, bool visible)
    {
        if (!visible)
        {
            WindowManager.WindowHide(MenuWindows.Store);
            return;
        }
        Log.Information("Making a store sub window visible");
        ShopService.ShopIsOpen.CatchAndDone(() =>
        {
            Log.Information($"STORE MEDIATOR - Changing to state {tab.Name}");
            SkinSelectSignal.Dispatch(null);
            View.WindowGroup.ChangeState(tab);
        });
    }

    private void OnSkinSelected(SkinDataAsset? skin)
    {
        _hasSkin = _isShown && skin is not null;
        if (!_hasSkin)
            return;
        View.WindowGroup.ChangeState(View.isFeature ? View.SkinFeatureSelectedToggle : View.SkinSelectedToggle);
        PositionCharacterSignal.Dispatch(CharacterPosition.Store);
    }
}
