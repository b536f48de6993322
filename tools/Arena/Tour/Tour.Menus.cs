using Thornmaw.Client;
using Thornmaw.Engine;

namespace Thornmaw.Arena;

// The chapters that play in the menu. Each begins at home.
internal sealed partial class Tour
{
    private void FirstStart()
    {
        Bodies.Prepare().Wait();
        (Server.IsSilent, IsGuided) = (true, true);
        Scenes.Load("splash");
        Look("splash");
        // The splash screen asks for new content on another thread, which needs real time.
        Until(static () => SpinWait.SpinUntil(static () => BackendManager.Instance is not null && Windows.IsActive(MenuWindows.Loading), 5));
        Look("signing-in");
        Server.IsSilent = false;
        Await(BackendManager.Instance!.PromiseLoginSuccess);
        Look("first-start-guide", afterSeconds: 3);
        GoHome();
        Look("home");
    }

    private void Settings()
    {
        Visit("Header/Settings", "settings");
        Peek("Quality/Control", "settings-dropdown");
        Visit("Keys/Control", "settings-keys");
        // The left mouse button can't be chosen, and the game says why.
        Click(Objects.FindAll<Button>().Find(static place => place.Label == "Q")!);
        Click(Devices.ScreenSize / 2);
        Look("settings-keys-refused");
        Tap(Key.Escape);
        Tap(Key.Escape);
    }

    private void Chests()
    {
        Visit("DailyChest", "chest-closed");
        WatchRewards("chest-open");
    }

    private void Store()
    {
        Click("Navigation/Store");
        VisitTabs("Store", "store");
        Click(Objects.Find<AdsView>()!.ShowAdButton);
        Look("store-video", afterSeconds: 3);
        Tap(Key.Escape);
        Click("Tabs/Heroes");
        Peek("Preview/Buy", "store-buy-hero");
        Click("Tabs/Featured");
        Visit("FeaturedPage/Bundle/Card", "store-buy-bundle");
        Click("Buttons/Buy");
        Until(() => Errors.RemoveAll(static error => error.Contains("Insufficient funds", StringComparison.Ordinal)) > 0);
        Look("store-too-dear");
        Tap(Key.Escape);
        Click("Tabs/GoldGems");
        Click(Find("Packs/Items")!.Children[0]);
        Visit("Buttons/Buy", "store-bought");
    }

    private void Season()
    {
        Click("Navigation/Season");
        VisitTabs("Challenges", "season");
    }

    private void Missions()
    {
        Visit("Next/Tier", "missions");
        var cards = Objects.FindAll<MissionScreenListElement>();
        Click(cards.Single(static card => card.guid == "field-guide").MissionButton);
        Look("missions-field-guide");
        Click("Slides/Exit");
        Click(cards.Single(static card => card.data.id == 3).ChestButton);
        Look("missions-tier-chest");
    }

    private void Loadout()
    {
        Click("Navigation/Loadout");
        VisitTabs("Loadout", "loadout");
        Peek("Sorting/Class", "loadout-classes");
    }

    private void Upgrades()
    {
        Visit("Left/Upgrades", "upgrades-guide");
        Visit("Health/First", "upgrades");
    }

    private void Friends()
    {
        var friend = Server.AddPlayer("Fern");
        Click("Navigation/Friends");
        VisitTabs("FriendsScreen", "friends");
        Click("FriendsTab");
        Click("Main/Add");
        Devices.Type(FullNameOf(friend));
        Look("friends-add");
        Tap(Key.Return);
        Look("friends-list");
        Peek("Items/Player", "friends-player");
    }

    private void Profile()
    {
        Click("Row/Profile");
        Peek("Items/Info", "profile-scoreboard");
        Visit("Card/Edit", "profile-rename");
        Click("Rename/Close");
        VisitTabs("ProfileScreen", "profile");
    }

    /// <summary>What a new player meets only later, or when something is amiss.</summary>
    private void Rarities()
    {
        var rejoin = Get<IRejoinScreenService>();
        rejoin.ShowPrompt();
        Look("popup-rejoin");
        rejoin.HidePrompt();

        Quit();
        Server.Stop();
        Boot();
        Until(static () => Popup is not null);
        Errors.Clear();
        Look("popup-no-server");

        Server.Start();
        Quit("second player");
        Preferences.SetInt("BackendAuthType", (int)Authtypes.None);
        Boot();
        Look("registration");

        Server.AddTheNews();
        Server.Content.News[0].MatchesNeeded = 0;
        Restart();
        Look("popup-promotion");
    }
}
