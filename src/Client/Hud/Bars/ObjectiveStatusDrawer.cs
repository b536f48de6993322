using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Keeps the countdowns of camps and health pots above their places.</summary>
public sealed class ObjectiveStatusDrawer : InterfaceBehaviour
{
    /// <summary>An empty camp's countdown would cover a hero that stands within this many metres of the camp.</summary>
    private const float CoveredDistance = 3.5f;

    public SceneObject CampStatusPrefab = null!;
    public SceneObject HealthPotBarPrefab = null!;
    public Camera? mainCam;

    private readonly List<CampUIBar> campBars = [];
    private readonly List<HealthPotUIBar> healthPotBars = [];
    private bool disableStatuses;

    /// <summary>True hides the countdowns, as long as the match is seen from above.</summary>
    public static BrakkaAction<bool> Disable { get; } = new();

    public void AddCamp(CampView camp)
    {
        var bar = camp.uiBar.OrNothing();
        if (bar == null)
            campBars.Add(bar = Create<CampUIBar>(CampStatusPrefab));
        bar.SetTarget(camp);
    }

    public void AddHealthPot(HealthPotView pot)
    {
        var bar = pot.potUIBar.OrNothing();
        if (bar == null)
            healthPotBars.Add(bar = Create<HealthPotUIBar>(HealthPotBarPrefab));
        bar.SetTarget(pot);
    }

    public void TopDownActivated(bool on) => disableStatuses = on;

    protected override void OnCreated()
    {
        ViewHelper.OnCampAdded.AddListener(AddCamp);
        ViewHelper.OnHealthPotAdded.AddListener(AddHealthPot);
        Disable.AddListener(TopDownActivated);
    }

    protected override void OnDestroyed()
    {
        ViewHelper.OnCampAdded.RemoveListener(AddCamp);
        ViewHelper.OnHealthPotAdded.RemoveListener(AddHealthPot);
        Disable.RemoveListener(TopDownActivated);
    }

    protected override void OnLateFrame()
    {
        if ((mainCam.OrNothing() ?? Camera.Main) is not { } camera || Canvas is not { } canvas)
            return;
        var overlay = WorldOverlay.Of(camera, canvas);
        foreach (var bar in campBars)
            if (bar.IsAlive())
                bar.OnScreen(Place(bar, bar.GetTarget()?.Transform, overlay) && !CoversHero(bar.GetTarget()!.Transform.Position));
        foreach (var bar in healthPotBars)
            if (bar.IsAlive())
                bar.OnScreen(Place(bar, bar.GetTarget()?.Transform, overlay));
    }

    private bool Place(InterfaceBehaviour bar, Transform? target, in WorldOverlay overlay)
    {
        if (disableStatuses || !target.IsAlive() || !overlay.TryPlace(target.Position, out var place))
            return false;
        bar.RectTransform.AnchoredPosition = place;
        return true;
    }

    /// <summary>Whether the countdown covers a visible hero. For others it stays, or its absence would give them away.</summary>
    private static bool CoversHero(Vector3 camp) => CoversOneOf(ViewHelper.blueHeroViews, camp) || CoversOneOf(ViewHelper.redHeroViews, camp);

    private static bool CoversOneOf(List<HeroView> heroes, Vector3 camp)
    {
        foreach (var hero in heroes)
        {
            if (hero is { IsDead: false, IsVisible: true } && Vector3.Distance(hero.Transform.Position, camp) < CoveredDistance)
                return true;
        }
        return false;
    }

    private T Create<T>(SceneObject template) where T : Behaviour
    {
        var bar = template.Instantiate(Transform);
        bar.SetActive(true);
        return bar.GetComponent<T>()!;
    }
}
