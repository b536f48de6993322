using Thornmaw.Engine;

namespace Thornmaw.Client;

// The tutorial's steps that begin on the home screen.

/// <summary>Greets a player who has never been in a battle, at each start and until they skip it.</summary>
public sealed class TutorialMenuIntroduction : TutorialStep
{
    public string buttonPlay = "";

    /// <summary>The mission that the introduction recommends.</summary>
    public string missionId = "";

    /// <summary>Raised in place of <see cref="TutorialStep.onTrigger"/> for a player who has finished that mission.</summary>
    [Stored] public EngineEvent onTriggerAfterMission { get; } = new();

    private int LessonsCompleted => playerAccount.GetMissionProgress(missionId).EpisodesCompleted;

    /// <summary>Changes with the mission's progress, so that each of the two texts can be skipped by itself.</summary>
    protected override string Occasion => $"{playerAccount.BackendId} {LessonsCompleted}";

    public void PlayGame() => Press(buttonPlay);

    public override void Show()
    {
        if (!HasNoHistory)
            return;
        if (LessonsCompleted > 0)
            Delay(delay, onTriggerAfterMission.Invoke);
        else
            base.Show();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Listen(LobbyScene.onMenuIntroduction, ShowUnlessSkipped);
        Listen(MainLobbyMediator.onConnectionFailed, ShowUnlessSkipped);
    }
}

/// <summary>After the first battle, or the second, leads a player who lacks a certain hero and can pay it to the store.</summary>
public sealed class TutorialMainMenu : TutorialStep
{
    public string onToggle = "";
    public string itemId = "";

    [Stored] public EngineEvent onToggleValueChange { get; } = new();

    protected override bool IsWithinReach => GoldBeside(itemId) >= 0;

    public override void Show()
    {
        if (playerAccount.GamesPlayed is not (1 or 2) || playerAccount.Inventory.Has(itemId))
            return;
        base.Show();
        Watch(onToggle, onToggleValueChange);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Listen(LobbyScene.onMainMenu, ShowUnlessSkipped);
    }
}

/// <summary>After a certain number of battles, leads to the tiers.</summary>
public sealed class TutorialTierIntroduction : TutorialStep
{
    public int matchNumber = 5;
    public string button = "";

    [Stored] public EngineEvent onChange { get; } = new();

    public override void Show()
    {
        if (playerAccount.GamesPlayed != matchNumber)
            return;
        base.Show();
        Watch(button, onChange);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Listen(LobbyScene.onMainMenu, ShowUnlessSkipped);
    }
}

/// <summary>After a certain number of battles, points at the season, at most once for each visit to the menu.</summary>
public sealed class TutorialSeasonPass : TutorialStep
{
    public int matchNumber = 5;

    private bool invoked;

    public override void Show()
    {
        if (!invoked && playerAccount.GamesPlayed == matchNumber)
            base.Show();
        invoked = true;
    }

    public void Hide() => SceneObject.SetActive(false);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Listen(LobbyScene.onMainMenu, ShowUnlessSkipped);
        ShopService.onGetStoreFailed += Hide;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        ShopService.onGetStoreFailed -= Hide;
    }
}

/// <summary>Leads to the loadout when the chest of a tier has brought a killstreak.</summary>
public sealed class TutorialKillStreak : TutorialStep
{
    public string tierId = "";

    /// <summary>The tier that the home screen shows from then on, until the account is read again.</summary>
    public int tier = 1;

    public string onToggle = "";

    [Stored] public EngineEvent onToggleValueChange { get; } = new();

    public override void Show()
    {
        playerAccount.Tier = tier;
        Objects.Find<MainLobbyMediator>()?.CheckCurrentTier();
        base.Show();
        Watch(onToggle, onToggleValueChange);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Listen(MissionsMediator.onCompleteTier, guid =>
        {
            if (guid == tierId)
                Show();
        });
    }
}

/// <summary>Switches something on when the chest of a tier has been asked for.</summary>
public sealed class TutorialIndicatorMainMenu : Behaviour
{
    public SceneObject indicator = null!;
    public string tierId = "";

    protected override void OnEnabled() => Listen(MissionsMediator.onCompleteTier, guid =>
    {
        if (guid == tierId)
            indicator.SetActive(true);
    });
}
