namespace Thornmaw.Client;

/// <summary>The names by which the window manager knows the windows of the menu.</summary>
public static class MenuWindows
{
    public const string Loading = "LoadingScreen";
    public const string Registration = "RegisterPlayerScreen";
    public const string MainLobby = "MainLobby";
    public const string Header = "Header";
    public const string Store = "Store";
    public const string Loadout = "Loadout";
    public const string Missions = "MissionsScreen";
    public const string Friends = "FriendsScreen";
    public const string Profile = "ProfileScreen";
    public const string Season = "Challenges";
    public const string Matchmaking = "MatchLobbyNew";
    public const string PreMatch = "PlayerMatchup";
}

/// <summary>The parts of the menu that <see cref="SetElementVisibleSignal"/> shows and hides.</summary>
public static class MenuElements
{
    public const string LobbyScreen = "LobbyScreen";
    public const string PrimaryNav = "PrimaryNav";
    public const string UpgradeStats = "UpgradeStats";
    public const string Profile = "ProfileScreen";
    public const string StoreFeatured = "Store/Featured";
    public const string StoreGoldAndGems = "Store/Gold Gems";
    public const string StoreSeasonPass = "Store/Season Pass";
    public const string StoreWatchAd = "Store/Watch Ad";
    public const string StoreHeroes = "Store/Heroes";

    /// <summary>Closes whichever page is open, and brings back header, navigation and home.</summary>
    public const string Home = "Home";

    // These open a page as its button does.
    public const string Store = "Store";
    public const string Loadout = "Loadout";
    public const string Season = "Season";
    public const string Friends = "Friends";
    public const string Missions = "Missions";
}
