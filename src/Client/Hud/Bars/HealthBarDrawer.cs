using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Gives every character its bar, and moves the bars with them.</summary>
public sealed unsafe class HealthBarDrawer : InterfaceBehaviour
{
    public SceneObject HealthBarPrefab = null!;

    /// <summary>
    /// The parents of the bars, from the lowest layer to the topmost. Each is as large as the canvas and anchored to its lower
    /// left corner; scaling one enlarges its bars.
    /// </summary>
    public Transform ObjectiveBarsParent = null!;

    public Transform MobBarsParent = null!;
    public Transform HeroBarsParent = null!;
    public Transform LocalHeroBarsParent = null!;
    public Camera? mainCam;
    public HealthBarTemplate ActiveHealthBarTemplate = new();

    private const float PetScale = 0.8f;
    private static readonly (string Name, float X)[] PetPlaces = [("Pet1UIBar", 42), ("Pet2UIBar", -36.3f)];

    private readonly List<EntityUIBar> healthBars = [];
    private bool topDownActivated;

    /// <summary>Raised when a pet respawns, so that its bar is attached to its hero's again.</summary>
    public static BrakkaAction<EntityUIBar?, CharacterView> OnPetRespawned { get; } = new();

    public static BrakkaAction<bool> OnTopDownActivated { get; } = new();

    public void AddEntity(CharacterView view)
    {
        var character = Find(view);
        if (character == null || character->CharacterData.SubType() == CharacterSubType.HealthPot)
            return;
        // Views are pooled, and keep their bar from one character to the next.
        var bar = view.uiBar.OrNothing();
        if (bar == null)
            healthBars.Add(bar = HealthBarPrefab.Instantiate(MobBarsParent).GetComponent<EntityUIBar>()!);
        bar.SceneObject.SetActive(true);
        bar.SetTarget(view, character);
        if (character->CharacterData.SubType() != CharacterSubType.PetMob || !AttachToParent(bar, view, character))
            PutInto(ParentFor(view, character), bar);
        bar.TopDownActivated(topDownActivated);
    }

    public void PetRespawned(EntityUIBar? bar, CharacterView view)
    {
        var pet = Find(view);
        if (bar.IsAlive() && pet != null)
            AttachToParent(bar, view, pet);
    }

    public void TopDownActivated(bool on)
    {
        topDownActivated = on;
        foreach (var bar in healthBars)
            bar.OrNothing()?.TopDownActivated(on);
    }

    protected override void OnCreated()
    {
        HealthBarHelper.SetActiveTemplate(ActiveHealthBarTemplate);
        ViewHelper.OnCharacterAdded.AddListener(AddEntity);
        OnTopDownActivated.AddListener(TopDownActivated);
    }

    protected override void OnFirstFrame() => OnPetRespawned.AddListener(PetRespawned);

    protected override void OnDestroyed()
    {
        ViewHelper.OnCharacterAdded.RemoveListener(AddEntity);
        OnTopDownActivated.RemoveListener(TopDownActivated);
        OnPetRespawned.RemoveListener(PetRespawned);
    }

    protected override void OnLateFrame()
    {
        if ((mainCam.OrNothing() ?? Camera.Main) is not { } camera || Canvas is not { } canvas)
            return;
        var overlay = WorldOverlay.Of(camera, canvas);
        for (var i = 0; i < healthBars.Count; i++)
        {
            var bar = healthBars[i];
            if (!bar.IsAlive())
                continue;
            var character = bar.entityView is { } view && view.IsAlive() && view.IsActive ? Find(view) : null;
            if (character == null)
            {
                bar.Hide();
                continue;
            }
            if (!bar.IsPartOfAnother)
                Place(bar, overlay);
            bar.Follow(LockstepGame.Frame!, character);
        }
    }

    private static Character* Find(CharacterView view) => LockstepGame.Frame is { } frame ? frame.GetCharacter(view.EntityRef) : null;

    private static void Place(EntityUIBar bar, in WorldOverlay overlay)
    {
        var view = bar.entityView!;
        var isSeen = overlay.TryPlace(view.Transform.Position, out _);
        bar.OnScreen(isSeen);
        if (!isSeen)
            return;
        overlay.TryPlace(view.Transform.Position + new Vector3(view.UI_Offset, 0), out var place);
        bar.RectTransform.AnchoredPosition = place / bar.Transform.Parent!.LocalScale.X;
        if (view is HeroView)
            bar.emoteRenderer.FollowBar(bar.RectTransform);
    }

    private static void PutInto(Transform parent, EntityUIBar bar, float scale = 1)
    {
        bar.Transform.SetParent(parent, keepWorldPlace: false);
        bar.Transform.LocalScale = new(scale);
    }

    private Transform ParentFor(CharacterView view, Character* character) => character->CharacterData.Type() switch
    {
        CharacterType.Hero => view == ViewHelper.localPlayerView ? LocalHeroBarsParent : HeroBarsParent,
        CharacterType.Objective => ObjectiveBarsParent,
        _ => character->CharacterData.SubType() == CharacterSubType.Boss ? ObjectiveBarsParent : MobBarsParent,
    };

    /// <summary>Attaches a pet's bar, made smaller, to its hero's. False while the hero has no bar.</summary>
    private static bool AttachToParent(EntityUIBar bar, CharacterView view, Character* pet)
    {
        bar.IsPartOfAnother = !pet->Owner.IsNull && ViewHelper.EntityRefToCharacterView.TryGetValue(pet->Owner.Ref, out var owner) && owner.uiBar.IsAlive();
        if (!bar.IsPartOfAnother)
            return false;
        var ownerBar = ViewHelper.EntityRefToCharacterView[pet->Owner.Ref].uiBar!;
        var hero = LockstepGame.Frame!.GetCharacter(pet->Owner.Ref);
        var isFirst = hero != null && !hero->Pets[0].IsNull && hero->Pets[0].Ref == view.EntityRef;
        var (name, x) = PetPlaces[isFirst ? 0 : 1];
        bar.SceneObject.Name = name;
        PutInto(ownerBar.GameplayGroup.Transform, bar, PetScale);
        bar.RectTransform.AnchoredPosition = new(x, 0);
        bar.OnScreen(true);
        return true;
    }
}
