using Thornmaw.Engine;

namespace Thornmaw.Client;

// The way from home to the pages beside it, and back.
public sealed partial class MainLobbyMediator
{
    /// <summary>A window that takes the place of home.</summary>
    /// <param name="ButtonName">What telemetry calls its button.</param>
    private sealed record Page(string Window, string ButtonName, bool HidesHeader = false, bool HidesNavigation = false);

    private static readonly Page StorePage = new(MenuWindows.Store, "ToggleStore");
    private static readonly Page LoadoutPage = new(MenuWindows.Loadout, "ToggleLoadout");
    private static readonly Page ChallengesPage = new(MenuWindows.Season, "SeasonChallenges", HidesHeader: true);
    private static readonly Page RewardsPage = ChallengesPage with { ButtonName = "ToggleRewards" };
    private static readonly Page FriendsPage = new(MenuWindows.Friends, "Squads", HidesHeader: true);
    private static readonly Page MissionsPage = new(MenuWindows.Missions, "ToggleMission", HidesHeader: true, HidesNavigation: true);

    public void OnToggleMission(bool on) => TogglePage(MissionsPage, on, View.PrimaryNavOpenSound, QuietIfLeavingForAnother(View.PrimaryNavCloseSound));

    /// <summary>Opens the season's window on its rewards. Meant for controls that are wired in files.</summary>
    public void OnToggleRewards(bool on)
    {
        if (TogglePage(RewardsPage, on, View.GenericWindowOpenSound, View.GenericWindowCloseSound))
            View.RewardTabButton?.OnClick.Invoke();
    }

    public void OnSeasonChallengesClick()
    {
        Press(View.Season, MenuWindows.Season);
        NoteButton("Challenges");
    }

    public void OnSeasonRewardsClick()
    {
        Press(View.Season, MenuWindows.Season);
        if (WindowManager.IsActive(MenuWindows.Season))
            View.RewardTabButton?.OnClick.Invoke();
    }

    // The header and the pages open and close windows too, and a locked menu ignores the press that has moved a toggle.
    protected override void OnLateFrame() => MatchTogglesToWindows();

    private void ListenToNavigation()
    {
        Listen(View.Store.OnValueChanged, on => TogglePlainPage(StorePage, on), Until.Destroyed);
        Listen(View.Mission.OnValueChanged, on => TogglePlainPage(LoadoutPage, on), Until.Destroyed);
        Listen(View.Battle.OnValueChanged, OnToggleHome, Until.Destroyed);
        Listen(View.Season.OnValueChanged, OnToggleSeasonChallenges, Until.Destroyed);
        Listen(View.Squad.OnValueChanged, on => TogglePage(FriendsPage, on, View.PrimaryNavOpenSound, View.PrimaryNavCloseSound), Until.Destroyed);

        Listen(View.StarterPackPromoButton.OnClick, OpenOffers, Until.Destroyed);
        Listen(View.StatsUpgradePromoButton.OnClick, HeaderMediator.OpenUpgradeStats.Invoke, Until.Destroyed);
        Listen(View.MissionPromoButton.OnClick, () => OnToggleMission(true), Until.Destroyed);
        if (View.ChallengesPromoButton is { } challenges)
            Listen(challenges.OnClick, OnSeasonChallengesClick, Until.Destroyed);
        if (View.BattlePassRewardsPromoButton is { } rewards)
            Listen(rewards.OnClick, OnSeasonRewardsClick, Until.Destroyed);
    }

    private void OnSetElementVisible(string element, bool visible)
    {
        switch (element)
        {
            case MenuElements.LobbyScreen:
                ShowHome(visible);
                break;
            case MenuElements.PrimaryNav:
                View.PrimaryNavObject.SetActive(visible);
                break;
            case MenuElements.UpgradeStats when visible:
                SetLobbyVisibility(false);
                WindowManager.WindowHide(MenuWindows.MainLobby, force: true);
                break;
            case MenuElements.UpgradeStats:
                WindowManager.WindowShow(MenuWindows.MainLobby);
                break;
            case MenuElements.Home when visible && !HeaderView.NetLockActive:
                Play(View.PrimaryNavCloseSound);
                GoHome();
                break;
            case MenuElements.Missions:
                OnToggleMission(visible);
                break;
            default:
                MatchTogglesToWindows();
                ToggleOf(element)?.IsOn = visible;
                break;
        }
    }

    private Toggle? ToggleOf(string element) => element switch
    {
        MenuElements.Store => View.Store,
        MenuElements.Loadout => View.Mission,
        MenuElements.Season => View.Season,
        MenuElements.Friends => View.Squad,
        _ => null,
    };

    private void OpenOffers()
    {
        Press(View.Store, MenuWindows.Store);
        if (WindowManager.IsActive(MenuWindows.Store))
            SetElementVisibleSignal.Dispatch(MenuElements.StoreFeatured, true);
    }

    internal void GoHome()
    {
        WindowManager.HideAll();
        if (!WindowManager.IsActive(MenuWindows.MainLobby))
            WindowManager.WindowShow(MenuWindows.MainLobby);
        WindowManager.WindowShow(MenuWindows.Header);
        View.PrimaryNavObject.SetActive(true);
        ShowHome(true);
        MatchTogglesToWindows();
    }

    // Only records the press. The other pages' toggles show the home screen when they go off, and hide it when they go on.
    private void OnToggleHome(bool on)
    {
        if (!HeaderView.NetLockActive && View.PrimaryNavGroup.AnyOn)
            NoteButton("ToggleHome");
    }

    private void OnToggleSeasonChallenges(bool on)
    {
        if (TogglePage(ChallengesPage, on, View.PrimaryNavOpenSound, QuietIfLeavingForAnother(View.challegueReturnSound)))
            View.ChallengeTabButton?.OnClick.Invoke();
    }

    private void TogglePlainPage(Page page, bool on) => TogglePage(page, on, View.PrimaryNavOpenSound, QuietIfLeavingForAnother(View.PrimaryNavCloseSound));

    /// <summary>True when the page has opened.</summary>
    private bool TogglePage(Page page, bool on, AudioClip openSound, AudioClip? closeSound)
    {
        if (HeaderView.NetLockActive || WindowManager.GetWindowView(page.Window) is null)
            return false;
        Play(on ? openSound : closeSound);
        if (page.HidesNavigation)
            View.PrimaryNavObject.SetActive(!on);
        if (on)
        {
            if (page.HidesHeader)
                WindowManager.WindowHide(MenuWindows.Header, force: true);
            ShowHome(false);
            WindowManager.WindowShow(page.Window);
        }
        else
        {
            // The page closes before home shows, so that home has the hero that a closing loadout has saved.
            WindowManager.WindowHide(page.Window);
            if (page.HidesHeader)
                WindowManager.WindowShow(MenuWindows.Header);
            ShowHome(true);
        }
        NoteButton(page.ButtonName);
        return on;
    }

    private void Press(Toggle toggle, string window)
    {
        MatchTogglesToWindows();
        toggle.IsOn = !WindowManager.IsActive(window);
    }

    private void MatchTogglesToWindows()
    {
        View.Store.SetWithoutNotify(WindowManager.IsActive(MenuWindows.Store));
        View.Mission.SetWithoutNotify(WindowManager.IsActive(MenuWindows.Loadout));
        View.Season.SetWithoutNotify(WindowManager.IsActive(MenuWindows.Season));
        View.Squad.SetWithoutNotify(WindowManager.IsActive(MenuWindows.Friends));
        View.Battle.SetWithoutNotify(View.LobbyScreen.ActiveSelf);
    }

    private AudioClip? QuietIfLeavingForAnother(AudioClip closeSound) => View.PrimaryNavGroup.AnyOn ? null : closeSound;

    private void Play(AudioClip? sound)
    {
        if (sound is not null)
            UIAudioManager.SendPlayRequest(sound);
    }

    internal void NoteButton(string name) => TelemetryService.WritePlayerEvent("ButtonEvent", new Dictionary<string, object?> { ["Button"] = name });
}
