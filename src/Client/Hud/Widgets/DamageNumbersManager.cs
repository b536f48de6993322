using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Shows the numbers that fly off the local hero, and off those whom it hurts or heals.</summary>
public sealed class DamageNumbersManager : InterfaceBehaviour
{
    public Camera? MainCam;

    /// <summary>Holds all numbers; as large as the canvas.</summary>
    public Transform instances = null!;

    public DamageNumberDisplay damageTemplate = null!;

    /// <summary>For damage to the player's own hero, which must not look like a success.</summary>
    public DamageNumberDisplay woundTemplate = null!;

    public DamageNumberDisplay healTemplate = null!;

    private readonly List<DamageNumberDisplay> allDisplays = [];

    // Damage and healing never mix: a sum of both would say nothing.
    private readonly Dictionary<(CharacterView View, DamageNumberDisplay Template), DamageNumberDisplay> AccumulatingDisplays = [];
    private bool disableNumbers;

    public static DamageNumbersManager? Instance { get; private set; }

    /// <summary>True hides the numbers, as long as the match is seen from above.</summary>
    public static BrakkaAction<bool> Disable { get; } = new();

    public void LocalPlayerTookDamage(FP amount, CharacterView view) => OnDisplayEvent(amount, view, woundTemplate, isLocalPlayer: true);

    public void LocalPlayerGotHealed(FP amount, CharacterView view) => OnDisplayEvent(amount, view, healTemplate, isLocalPlayer: true);

    public void LocalPlayerDidDamage(FP amount, CharacterView view) => OnDisplayEvent(amount, view, damageTemplate, isLocalPlayer: false);

    public void LocalPlayerDidHealing(FP amount, CharacterView view) => OnDisplayEvent(amount, view, healTemplate, isLocalPlayer: false);

    public void TopDownActivated(bool on) => disableNumbers = on;

    protected override void OnCreated() => Instance = this;

    protected override void OnFirstFrame() => Disable.AddListener(TopDownActivated);

    protected override void OnDestroyed()
    {
        Disable.RemoveListener(TopDownActivated);
        if (Instance == this)
            Instance = null;
    }

    protected override void OnLateFrame()
    {
        if (disableNumbers || (MainCam.OrNothing() ?? Camera.Main) is not { } camera || Canvas is not { } canvas)
            return;
        var overlay = WorldOverlay.Of(camera, canvas);
        foreach (var display in allDisplays)
        {
            if (!display.IsAlive() || !display.followTarget || !display.entityTarg.IsAlive() || !display.SceneObject.ActiveInHierarchy)
                continue;
            overlay.TryPlace(display.entityTarg.Transform.Position, out var place);
            ((RectTransform)display.Transform).AnchoredPosition = place + display.GetOffset();
        }
    }

    private void OnDisplayEvent(FP amount, CharacterView view, DamageNumberDisplay template, bool isLocalPlayer)
    {
        if (amount == 0 || disableNumbers || !isLocalPlayer && view.visionHandler?.GetIsShowing == false)
            return;
        GetDamageDisplayInstance(view, template).DisplayDamage(amount, view);
    }

    private DamageNumberDisplay GetDamageDisplayInstance(CharacterView view, DamageNumberDisplay template)
    {
        if (AccumulatingDisplays.TryGetValue((view, template), out var display) && display.entityTarg == view && display.IsAccumulating)
            return display;
        display?.MoveUp(view);
        display = PoolController.SpawnInstance(template, instances, activate: true);
        if (!allDisplays.Contains(display))
            allDisplays.Add(display);
        return AccumulatingDisplays[(view, template)] = display;
    }
}
