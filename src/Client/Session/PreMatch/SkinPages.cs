using Thornmaw.Engine;

namespace Thornmaw.Client;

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

    public EngineEvent<OwnedCharacter> OnCardClicked { get; } = new();

    public IReadOnlyList<OwnedCharacter> Characters => _characters;

    public void Show(IEnumerable<SkinDataAsset> skins)
    {
        _characters.Clear();
        CharacterPagedView.ClearPages();
        foreach (var row in skins.OrderBy(static skin => skin.CatalogItem.DisplayName, StringComparer.OrdinalIgnoreCase).Chunk(CardsPerPage))
        {
            var page = NewCharacterPage.SceneObject.Instantiate(CharacterPagedView.Transform).GetComponent<RectTransform>()!;
            CharacterPagedView.AddPage(page, $"Page {CharacterPagedView.PageCount + 1}");
            foreach (var skin in row)
                AddCard(skin, page);
        }
        foreach (var arrow in Arrows)
            arrow.SetActive(CharacterPagedView.PageCount > 1);
    }

    public void TurnTo(OwnedCharacter character) => CharacterPagedView.GoTo(_characters.IndexOf(character) / CardsPerPage);

    private void AddCard(SkinDataAsset skin, RectTransform page)
    {
        var card = CharacterCardPrefab.SceneObject.Instantiate(page).GetComponent<SkinChoiceCard>()!;
        var character = new OwnedCharacter(skin, card);
        card.Show(skin);
        card.Button.OnClick.AddListener(() => OnCardClicked.Invoke(character));
        _characters.Add(character);
    }
}
