using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The home screen, and the navigation that stays while the pages beside it are open.</summary>
public sealed class MainLobbyView : WindowView
{
    public HeaderView? Header;
    public Text PromoHeroName = null!;
    public SceneObject LobbyScreen = null!;
    public SceneObject MatchupLoadingWidget = null!;
    public Text NewsNotificationText = null!;
    public TierCard mission = null!;

    public SceneObject PrimaryNavObject = null!;
    public ToggleGroup PrimaryNavGroup = null!;
    public Toggle Store = null!;

    /// <summary>Opens the loadout.</summary>
    public Toggle Mission = null!;

    /// <summary>Leads home.</summary>
    public Toggle Battle = null!;

    public Toggle Season = null!;

    /// <summary>Opens the friends.</summary>
    public Toggle Squad = null!;

    public Button HowToPlayPromoButton = null!;
    public Button StarterPackPromoButton = null!;
    public Button StatsUpgradePromoButton = null!;
    public Button? ChallengesPromoButton;
    public Button? BattlePassRewardsPromoButton;
    public Button BattlePromoButton = null!;
    public Button MissionPromoButton = null!;

    // The tabs of the season's window.
    public Button? ChallengeTabButton;
    public Button? RewardTabButton;

    public AudioClip PrimaryNavOpenSound = null!;
    public AudioClip PrimaryNavCloseSound = null!;
    public AudioClip GenericWindowOpenSound = null!;
    public AudioClip GenericWindowCloseSound = null!;
    public AudioClip challegueReturnSound = null!;
}
