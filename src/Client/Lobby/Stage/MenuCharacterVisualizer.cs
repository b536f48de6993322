using Thornmaw.Engine;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>The stage of the home screen: one hero in one skin.</summary>
public sealed class MenuCharacterVisualizer : View
{
    public List<MenuCharacterObj> Visuals = [];

    // Of each layout: the anchors for the hero of index 0, for those of 1 and 2, and for those of 3 to 5.
    public List<Transform> MainTransforms = [];
    public List<Transform> StoreTransforms = [];
    public List<Transform> MatchTransforms = [];

    /// <summary>Shows the stage in the interface. Its camera works only while it is seen.</summary>
    public CameraImage? Picture;

    private readonly Dictionary<string, MenuCharacterObj> CharacterVisuals = [];
    private CharacterPosition _characterPosition;
    private List<Transform> _menuTrans = [];
    private SkinDataAsset? _greeted;

    public HeroDataAsset? activeCharacter { get; private set; }

    public MenuCharacterObj? activeObj { get; private set; }

    /// <summary>Dresses a model in one of a hero's skins, and moves nothing.</summary>
    public static void ChangeSkin(MenuCharacterObj? model, HeroDataAsset? hero, string itemId)
    {
        if (hero?.Skins.FirstOrDefault(skin => skin.CatalogItem.ItemId == itemId) is { } found)
            model?.Figure.Dress(found);
    }

    public IReadOnlyList<MenuCharacterObj> GetCharacterVisuals() => Visuals;

    public void ShowCharacter(SkinDataAsset? skin)
    {
        if (skin is null)
        {
            HideCharacter();
            return;
        }
        var skinBase = skin.SkinData.SkinBase != "" ? skin.SkinData.SkinBase : skin.SkinData.heroId;
        if (CharacterVisuals.TryGetValue(skinBase, out var model) && model != activeObj)
        {
            if (activeObj is not null)
                HideCharacter();
            activeObj = model;
        }
        activeCharacter = skin.Hero;
        ChangeSkin(skin.Hero, skin.CatalogItem.ItemId);
        activeObj?.Parent.SetActive(true);
    }

    public void HideCharacter()
    {
        activeObj?.Parent.SetActive(false);
        DinoSpinner.ResetRotation.Invoke();
        (activeCharacter, activeObj) = (null, null);
    }

    public void ChangeSkin(HeroDataAsset? hero, string itemId)
    {
        if (activeObj is null || activeCharacter is null)
            return;
        activeCharacter = hero;
        ChangeSkin(activeObj, hero, itemId);
        ChangePosition(_characterPosition);
    }

    /// <param name="skinNumber">The place among the shown hero's skins.</param>
    public void ChangeSkin(int skinNumber)
    {
        if (activeCharacter?.Skins.ElementAtOrDefault(skinNumber) is { } skin)
            ChangeSkin(activeCharacter, skin.CatalogItem.ItemId);
    }

    public void ChangePosition(CharacterPosition position)
    {
        _characterPosition = position;
        _menuTrans = position switch
        {
            CharacterPosition.ReCenter => MainTransforms,
            CharacterPosition.Store => StoreTransforms,
            CharacterPosition.MatchupLobby => MatchTransforms,
            _ => _menuTrans,
        };
        if (activeCharacter is null)
            return;
        var anchorIndex = activeCharacter.Index switch { 0 => 0, 1 or 2 => 1, >= 3 and <= 5 => 2, _ => -1 };
        if (_menuTrans.ElementAtOrDefault(anchorIndex) is { } anchor)
            (Transform.Position, Transform.LocalScale, Transform.LocalRotation) = (anchor.Position, anchor.LocalScale, anchor.LocalRotation);
        DinoSpinner.SetRotation.Invoke();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        foreach (var model in Visuals)
            CharacterVisuals.Add(model.ID, model);
    }

    // A newly chosen hero shows off when the player can see it, not while the loadout still covers the stage.
    protected override void OnLateFrame()
    {
        var isSeen = Picture is { IsActiveAndEnabled: true };
        Picture?.Camera?.SceneObject.SetActive(isSeen);
        if (!isSeen || activeObj?.Figure is not { } figure || figure.Skin == _greeted)
            return;
        _greeted = figure.Skin;
        figure.Play("Flourish");
    }
}
