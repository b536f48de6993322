using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>All skins of the game as cards with their prices, which can be ordered, and narrowed to the owned ones or to one hero.</summary>
public sealed class SkinCards : View
{
    private const string Store = "skins";

    public Button? NameSortButton;
    public Button? OwnedSortButton;
    public Button? ClassSortButton;
    public Transform HeroRoot = null!;
    public Button ClassButtonPrefab = null!;
    public SceneObject ClassPanel = null!;
    public Transform ClassButtonList = null!;
    public Button? CloseClassPanelButton;
    public HeroItemView HeroItemPrefab = null!;
    public ListStates? States;
    public EngineEvent<SkinDataAsset> OnSkinClicked = new();

    private SkinSortFilter _filter;
    private HeroItemView? _selected;
    private string? _selectedId;

    [Inject] public SkinUtils SkinUtils { get; set; } = null!;
    [Inject] public GameDataManager GameDataManager { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public ShopService? ShopService { get; set; }

    /// <summary>Builds the cards anew. The chosen skin stays chosen if it is still listed; otherwise the first is.</summary>
    public void PopulateHeroes()
    {
        ClassPanel.SetActive(false);
        Empty(HeroRoot);
        _selected = null;
        var skins = SkinUtils.GetFilteredSkinList((int)_filter, GameDataManager, PlayerAccountData);
        var chosen = skins.Find(skin => skin.Guid == _selectedId) ?? skins.FirstOrDefault();
        foreach (var skin in skins)
        {
            var card = HeroItemPrefab.Instantiate(HeroRoot);
            var isOwned = SkinUtils.GetHasSkin(skin, PlayerAccountData.Inventory);
            card.Show(skin, SkinUtils.GetRarityBackgroundSprite(skin.SkinData.Rarity), isOwned, ShopService!.FindOffer(Store, skin.Guid));
            card.HeroButton.OnClick.AddListener(() => Select(card, skin));
            if (skin == chosen)
                Select(card, skin);
        }
        States?.ShowCount(skins.Count);
    }

    protected override void OnInjected()
    {
        NameSortButton?.OnClick.AddListener(() => Toggle(SkinSortFilter.SkinName, NameSortButton, "NAME", "RELEASE"));
        OwnedSortButton?.OnClick.AddListener(() => Toggle(SkinSortFilter.Owned, OwnedSortButton, "OWNED", "ALL"));
        ClassSortButton?.OnClick.AddListener(OpenClassPanel);
        CloseClassPanelButton?.OnClick.AddListener(() => ClassPanel.SetActive(false));
        Listen(PlayerAccountData.OnUserInventoryChanged, PopulateIfShown, Until.Destroyed);
        Listen(ShopService!.Shop.OnGetStore, OnStoreRead, Until.Destroyed);
        PopulateIfShown();
    }

    protected override void OnEnabled()
    {
        // Before base.OnEnabled, which injects the services the first time. OnInjected then builds the cards.
        if (ShopService != null)
            PopulateHeroes();
        base.OnEnabled();
    }

    private static void Empty(Transform parent)
    {
        foreach (var child in parent.Children.Reverse().ToArray())
        {
            child.SceneObject.SetActive(false);
            child.SceneObject.Destroy();
        }
    }

    private void OnStoreRead(List<Offer> offers)
    {
        if (offers is [{ StoreId: Store }, ..])
            PopulateIfShown();
    }

    private void PopulateIfShown()
    {
        if (IsActiveAndEnabled)
            PopulateHeroes();
    }

    private void Toggle(SkinSortFilter bit, Button button, string whenSet, string whenClear)
    {
        _filter ^= bit;
        button.Label = _filter.HasFlag(bit) ? whenSet : whenClear;
        PopulateHeroes();
    }

    private void OpenClassPanel()
    {
        Empty(ClassButtonList);
        AddClassButton(SkinClassFilter.All, "ALL");
        foreach (var (position, hero) in GameDataManager.Heros.Index())
            AddClassButton((SkinClassFilter)position, hero.CatalogItem.DisplayName.ToUpperInvariant());
        ClassPanel.SetActive(true);
    }

    private void AddClassButton(SkinClassFilter heroClass, string label)
    {
        var button = ClassButtonPrefab.Instantiate(ClassButtonList);
        button.Label = label;
        button.OnClick.AddListener(() =>
        {
            _filter = heroClass == SkinClassFilter.All ? _filter & ~SkinSortFilter.ByClass : _filter | SkinSortFilter.ByClass;
            SkinUtils.SetSkinClassFilter(heroClass);
            ClassSortButton?.Label = label;
            PopulateHeroes();
        });
    }

    private void Select(HeroItemView card, SkinDataAsset skin)
    {
        _selected?.Selected?.SetActive(false);
        (_selected, _selectedId) = (card, skin.Guid);
        card.Selected?.SetActive(true);
        OnSkinClicked.Invoke(skin);
    }
}
