using Thornmaw.Engine;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>The stage of the home screen: one hero in one skin.</summary>
public sealed class MenuCharacterVisualizer : View
{
    // The layouts of the stage, each with one anchor for every HeroBuild.
    public List<Transform> MainTransforms = [];
    public List<Transform> StoreTransforms = [];
    public List<Transform> MatchTransforms = [];

    /// <summary>Shows the stage in the interface. Its camera works only while it is seen.</summary>
    public CameraImage? Picture;

    private CharacterPosition _characterPosition;
    private List<Transform> _menuTrans = [];
    private SkinDataAsset? _greeted;

    /// <summary>One model for each hero that has been shown.</summary>
    public List<MenuCharacterObj> Visuals { get; } = [];

    public HeroDataAsset? activeCharacter { get; private set; }

    public MenuCharacterObj? activeObj { get; private set; }

    /// <summary>Dresses a model in one of a hero's skins, without moving the stage.</summary>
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
        if (ModelOf(skinBase) is var model && model != activeObj)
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
        if (_menuTrans.ElementAtOrDefault((int)activeCharacter.Build) is { } anchor)
            (Transform.Position, Transform.LocalScale, Transform.LocalRotation) = (anchor.Position, anchor.LocalScale, anchor.LocalRotation);
        DinoSpinner.SetRotation.Invoke();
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

    private MenuCharacterObj ModelOf(string skinBase)
    {
        if (Visuals.Find(model => model.ID == skinBase) is { } known)
            return known;
        var made = new SceneObject(skinBase, Transform, active: false).AddComponent<MenuCharacterObj>();
        made.ID = skinBase;
        Visuals.Add(made);
        return made;
    }
}
