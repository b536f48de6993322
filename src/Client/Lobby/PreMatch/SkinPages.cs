using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A page of skins, and how many cards it holds.</summary>
public sealed record InventoryPage(RectTransform Page)
{
    public int ItemCount { get; set; }
}

/// <summary>The skins that the player owns, three cards to a page.</summary>
public sealed class SkinPages : Behaviour
{
    public const int CardsPerPage = 3;

    public PagedView CharacterPagedView = null!;
    public RectTransform NewCharacterPage = null!;
    public SkinChoiceCard CharacterCardPrefab = null!;

    /// <summary>Shown only when there is a second page.</summary>
    public List<SceneObject> Arrows = [];

    private readonly List<OwnedCharacter> _characters = [];
    private readonly List<InventoryPage> _inventoryPages = [];

    public EngineEvent<OwnedCharacter> OnCardClicked { get; } = new();

    public IReadOnlyList<OwnedCharacter> Characters => _characters;

    public void Show(IEnumerable<SkinDataAsset> skins)
    {
        _characters.Clear();
        _inventoryPages.Clear();
        CharacterPagedView.ClearPages();
        foreach (var skin in skins.OrderBy(static skin => skin.CatalogItem.DisplayName, StringComparer.OrdinalIgnoreCase))
            AddCard(skin, GetOrAddPage());
        foreach (var arrow in Arrows)
            arrow.SetActive(CharacterPagedView.PageCount > 1);
    }

    public void TurnTo(OwnedCharacter character) => CharacterPagedView.GoTo(_characters.IndexOf(character) / CardsPerPage);

    private InventoryPage GetOrAddPage()
    {
        if (_inventoryPages is [.., { ItemCount: < CardsPerPage } open])
            return open;
        var page = NewCharacterPage.SceneObject.Instantiate(CharacterPagedView.Transform).GetComponent<RectTransform>()!;
        CharacterPagedView.AddPage(page, $"Page {CharacterPagedView.PageCount + 1}");
        _inventoryPages.Add(new(page));
        return _inventoryPages[^1];
    }

    private void AddCard(SkinDataAsset skin, InventoryPage page)
    {
        var card = CharacterCardPrefab.SceneObject.Instantiate(page.Page).GetComponent<SkinChoiceCard>()!;
        page.ItemCount++;
        var character = new OwnedCharacter(skin, card);
        card.Show(skin);
        card.Button.OnClick.AddListener(() => OnCardClicked.Invoke(character));
        _characters.Add(character);
    }
}
