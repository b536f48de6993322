using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

// The tutorial's steps that lead through a page of the menu.

/// <summary>Leads into the loadout, to one of its tiles, and home again.</summary>
public abstract class TutorialLoadOutStep : TutorialStep
{
    public string toggleLoadout = "";
    public string toggleBattle = "";
    public string buttonPlay = "";

    /// <summary>The path of the list that holds the tiles.</summary>
    public string scrollRect = "";

    public string itemId = "";
    public TutorialOverlay tileOverlay = null!;

    [Stored] public EngineEvent onButtonChange { get; } = new();
    [Stored] public EngineEvent onToggleBattle { get; } = new();

    public void PlayGame() => Press(buttonPlay);

    public override void Show()
    {
        base.Show();
        Watch(toggleLoadout, onButtonChange);
    }

    protected void SelectTile(Action selected) =>
        Lift<LoadoutInventoryItem>(scrollRect, tile => tile.ItemId == itemId, static tile => (tile.ItemButton, tile.Outer), tileOverlay, () =>
        {
            selected();
            Watch(toggleBattle, onToggleBattle);
        });
}

/// <summary>Has the player choose a hero that was just bought.</summary>
public sealed class TutorialLoadOutPage : TutorialLoadOutStep
{
    public string buttonAbilityB = "";

    [Stored] public EngineEvent onButtonSelectHero { get; } = new();
    [Stored] public EngineEvent onButtonAbilityB { get; } = new();

    public void SelectHero() => SelectTile(() =>
    {
        onButtonSelectHero.Invoke();
        Watch(buttonAbilityB, onButtonAbilityB);
    });
}

/// <summary>Has the player choose a killstreak that was just won.</summary>
public sealed class TutorialLoadOutPage2 : TutorialLoadOutStep
{
    public string toggleKillStreak = "";

    [Stored] public EngineEvent onButtonSelectKillStreak { get; } = new();
    [Stored] public EngineEvent onToggleKillStrek { get; } = new();

    public override void Show()
    {
        base.Show();
        Watch(toggleKillStreak, onToggleKillStrek);
    }

    public void SelectKllStreak() => SelectTile(onButtonSelectKillStreak.Invoke);
}

/// <summary>Points at one tier among the missions.</summary>
public sealed class TutorialSilverTier : TutorialStep
{
    public int tierId = 2;
    public string scrollRect = "";
    public TutorialOverlay rowOverlay = null!;

    [Stored] public EngineEvent onChoose { get; } = new();

    /// <summary>A tier that is still locked has nothing to press, and stays in its list.</summary>
    public void SelectTier() => Lift<MissionScreenListElement>(scrollRect, row => row.data.id == tierId && row.MissionButton.IsInteractable,
        static row => (row.MissionButton, null), rowOverlay, onChoose.Invoke);
}

/// <summary>Points at one hero in the store, and tells when that has been bought.</summary>
public sealed class TutorialStorePage : TutorialStep
{
    public string content = "";
    public string itemId = "";
    public TutorialOverlay cardOverlay = null!;

    [Stored] public EngineEvent onButton { get; } = new();
    [Stored] public EngineEvent onPurchase { get; } = new();

    public void AddButtonEvent() => Lift<StoreHeroCardView>(content, card => card.m_skinAsset?.CatalogItem.ItemId == itemId,
        static card => (card.button, card.outer), cardOverlay, onButton.Invoke);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Listen(StoreHeroPurchasePreviewMediator.onTutorialPurchase, CheckPurchase);
    }

    private void CheckPurchase(string boughtId)
    {
        if (boughtId == itemId)
            onPurchase.Invoke();
    }
}

/// <summary>
/// Points at the first rank whenever a player who has never been in a battle opens the upgrades, until one is bought. It is not
/// shown if the player then couldn't afford a certain hero any more.
/// </summary>
public sealed class TutorialUpgradeStatsPage : TutorialStep
{
    public string button = "";
    public string heroId = "";

    private bool _hasUpgraded;

    [Stored] public EngineEvent onDisable { get; } = new();
    [Stored] public EngineEvent onUpgrade { get; } = new();

    [Inject] public SetElementVisibleSignal SetElementVisibleSignal { get; set; } = null!;

    protected override bool IsWithinReach => playerAccount.ModCosts?.CanBuyAllMod(GoldBeside(heroId), playerAccount.Mods) == true;

    protected override void OnInjected()
    {
        Listen(SetElementVisibleSignal, OnElementVisible, Until.Destroyed);
        Listen(onUpgrade, () => _hasUpgraded = true, Until.Destroyed);
    }

    private void OnElementVisible(string element, bool visible)
    {
        if (element != MenuElements.UpgradeStats || !IsActiveAndEnabled)
            return;
        if (!visible)
        {
            StopAllRoutines();
            onDisable.Invoke();
        }
        else if (HasNoHistory && !_hasUpgraded && !IsDismissed)
        {
            Show();
            Watch(button, onUpgrade);
        }
    }
}
