using Thornmaw.Engine;
using Thornmaw.Services;
using Xunit;

namespace Thornmaw.Client.Tests.Lobby;

public sealed class HomeTests : OnlineGame
{
    private static MainLobbyView Lobby => Objects.Find<MainLobbyView>()!;

    private static HeaderView Header => Objects.Find<HeaderView>()!;

    private static bool ShowsHome =>
        Lobby.LobbyScreen.ActiveInHierarchy && Lobby.PrimaryNavObject.ActiveInHierarchy && Windows.IsActive(MenuWindows.Header) && Lobby.Battle.IsOn;

    private static string? Selected => EventSystem.Current!.SelectedObject?.Name;

    [Fact]
    public void AFreshStartReachesHomeWithHeroNameAndBalances()
    {
        Assert.True(HeaderView.NetLockActive);

        SignIn();
        Seconds(1);

        Assert.True(ShowsHome);
        Assert.False(HeaderView.NetLockActive || Windows.IsActive(MenuWindows.Loading));
        Assert.Equal("carnotaurus", Objects.Find<Figure>()!.Skin!.Guid);
        Assert.Equal(("Brakk", "Guest"), (Lobby.PromoHeroName.Value, Header.DisplayName.Value));
        Assert.Equal(Account.BalanceOf(CurrencyKeys.Gold), Header.GoldTextCounter.CurrentValue);
        Assert.True(Shows("Tier 1 · Hatchling") && Shows("1000/1050"));
        Assert.True(AudioService.GetAudioSource(AudioChannel.Music1) is { IsPlaying: true, Loop: true });
    }

    /// <summary>Players are to spend their first gold on a hero, so upgrades are advertised only later.</summary>
    [Theory]
    [InlineData(2, false)]
    [InlineData(3, true)]
    public void UpgradesAreAdvertisedFromTheThirdBattleOn(int played, bool areShown)
    {
        Server.Content.Start.Data["Stats"] = $$$"""{"pyro":{"Played":{{{played}}}}}""";
        SignIn();
        Seconds(1);
        Assert.Equal((areShown, areShown), (Header.upgradesIndicator.ActiveSelf, Shows("ranks within reach")));
    }

    [Fact]
    public void EveryPageOpensFromTheNavigationAndEscapeLeadsHome()
    {
        SignIn();
        (Toggle Tab, string Window)[] pages =
        [
            (Lobby.Store, MenuWindows.Store), (Lobby.Mission, MenuWindows.Loadout), (Lobby.Season, MenuWindows.Season), (Lobby.Squad, MenuWindows.Friends),
        ];

        foreach (var (tab, window) in pages)
        {
            Click(tab);
            Assert.True(Windows.IsActive(window) && tab.IsOn && !Lobby.LobbyScreen.ActiveSelf, window);
            Tap(Key.Escape);
            Assert.True(ShowsHome && !Windows.IsActive(window) && !tab.IsOn, window);
            Assert.False(Get<SettingsScreenController>().IsOpen);
        }
    }

    [Fact]
    public void TheNavigationFollowsTheHeaderAndALockedMenuStaysHome()
    {
        SignIn();

        Click(Header.loadoutButton);
        Assert.True(Windows.IsActive(MenuWindows.Loadout) && Lobby.Mission.IsOn);
        Click(Lobby.Battle);
        Assert.True(ShowsHome && !Windows.IsActive(MenuWindows.Loadout));
        Click(Lobby.Battle);
        Assert.True(ShowsHome);

        Header.SetNetLockActive(true);
        Click(Lobby.Mission);
        Click(Header.loadoutButton);
        Assert.True(ShowsHome && !Lobby.Mission.IsOn && !Windows.IsActive(MenuWindows.Loadout));
    }

    [Fact]
    public void AGamepadAloneReachesAPageAndTheSettingsAndComesBack()
    {
        SignIn();
        Assert.Equal("Home", Selected);

        for (var step = 0; step < 6 && Selected != "Loadout"; step++)
            Tap(GamepadButton.Left);
        Tap(GamepadButton.South);
        Seconds(0.5f);
        Assert.True(EventSystem.Current!.SelectedObject!.Transform.IsBelow(Windows.GetInstanceWindowView(MenuWindows.Loadout)!.Transform));

        Tap(GamepadButton.East);
        Assert.True(ShowsHome);
        Assert.Equal("Home", Selected);
        Tap(GamepadButton.East);
        Assert.Equal("Done", Selected);
        Tap(GamepadButton.East);
        Assert.False(Get<SettingsScreenController>().IsOpen);
        Assert.Equal("Home", Selected);
    }

    [Fact]
    public void EscapeClosesOnlyThePopupOverAPage()
    {
        SignIn();
        Click(Lobby.Mission);
        Get<MessageManager>().ShowMessage(MessageType.Error, new ErrorMessageData());
        Seconds(0.3f);

        Tap(Key.Escape);

        Assert.Null(Popup);
        Assert.True(Windows.IsActive(MenuWindows.Loadout));
    }

    [Fact]
    public void AStalledServerSendsThePlayerHomeAfterTenSecondsAndItsLateAnswerOpensNothing()
    {
        SignIn();
        Server.Delay = TimeSpan.FromSeconds(11);

        Click(Lobby.BattlePromoButton);
        Seconds(9.5f);
        Assert.True(Lobby.MatchupLoadingWidget.ActiveSelf && Popup is null);
        Seconds(1);
        Assert.Equal("Failed to enter battle", Popup!.MessageTitle!.Value);
        Server.Delay = TimeSpan.Zero;
        Tap(Key.Return);
        Seconds(12);
        Assert.True(ShowsHome && Popup is null && !Windows.IsActive(MenuWindows.Matchmaking));

        Click(Lobby.BattlePromoButton);
        Until(() => Windows.IsActive(MenuWindows.Matchmaking));
    }

    [Fact]
    public void HowToPlayStartsTheTutorialAndAFailureLeavesHomeUsable()
    {
        SignIn();
        Get<GamePlayConfig>().LoadsLand = false;
        Server.Refused.Add("GetTitleData");
        Click(Lobby.HowToPlayPromoButton);
        Until(() => Popup is not null);
        Assert.Equal("Server Error", Popup!.MessageTitle!.Value);
        Tap(Key.Escape);

        // The room is ready only after the player has been told that the start has failed.
        Server.Refused.Clear();
        Click(Lobby.HowToPlayPromoButton);
        Until(() => Server.CountRequests(RoomKeys.MapLevel) > 0);
        Server.IsSilent = true;
        Until(() => Popup is not null);
        Server.IsSilent = false;
        Seconds(0.5f);
        Tap(Key.Escape);

        Click(Lobby.HowToPlayPromoButton);
        Until(() => LockstepGame.Running);

        Assert.True(LockstepGame.RuntimeConfig!.isCampaignEnabled);
    }

    [Fact]
    public void TheMenuOpensOnWhatItKnowsWhenTheRefreshAfterAMatchFails()
    {
        SignIn();
        Server.Stop();

        Await(LobbyScene.Return());

        Until(() => ShowsHome, seconds: 40);
    }

    [Fact]
    public void AReplayThatIsMissingIsReportedAndLeavesHomeUsable()
    {
        SignIn();

        MainLobbyMediator.StartReplay.Invoke("no such match");
        Until(() => Popup is not null);
        Tap(Key.Escape);
        Errors.Clear();

        Click("Navigation/Loadout");
        Assert.True(Windows.IsActive(MenuWindows.Loadout));
    }

    [Theory]
    [InlineData(299, 0)]
    [InlineData(301, 1)]
    public void ALongAbsenceSignsInAgain(int secondsAway, int signIns)
    {
        SignIn();
        var count = 0;
        BackendManager.Instance!.OnLoggedIn.AddListener(() => count++);

        Application.SetFocus(false);
        Server.Clock.Advance(TimeSpan.FromSeconds(secondsAway));
        Application.SetFocus(true);
        Seconds(1);

        Assert.Equal(signIns, count);
        Assert.True(ShowsHome);
    }

    [Fact]
    public void DraggingAcrossTheStageTurnsTheHeroAndAnotherHeroStandsAtRest()
    {
        SignIn();
        var spinner = Objects.Find<DinoSpinner>()!;
        var rest = spinner.Yaw;

        Drag(new(900, 600), 60);
        Assert.Equal(rest - 10, spinner.Yaw, 0.1f);
        Drag(Lobby.BattlePromoButton.RectTransform.ScreenRect.Center, -600);
        Assert.Equal(rest - 10, spinner.Yaw, 0.1f);
        Get<MessageManager>().ShowError("Not saved", "The disk is full.");
        Seconds(0.5f);
        Drag(new(900, 600), 60);
        Assert.Equal(rest - 10, spinner.Yaw, 0.1f);

        var stage = Objects.Find<MenuCharacterVisualizer>()!;
        Get<SkinSelectSignal>().Dispatch(SkinUtils.Instance.GetSkinDataAssetBySkinId("tracker-neon"));
        Assert.Equal("tracker-neon", Assert.Single(stage.Visuals, model => model.Parent.ActiveSelf).Figure.Surface.BodyName);
        Assert.Equal(stage.MainTransforms[2].LocalRotation, stage.Transform.LocalRotation);
        Get<SkinSelectSignal>().Dispatch(null);
        Assert.DoesNotContain(stage.Visuals, model => model.Parent.ActiveSelf);

        static void Drag(System.Numerics.Vector2 start, float pixels)
        {
            Devices.MoveMouse(start);
            Devices.PressMouse();
            Frames(2);
            Devices.MoveMouse(start with { X = start.X + pixels });
            Frames(2);
            Devices.ReleaseMouse();
            Frames(2);
        }
    }

    [Fact]
    public void APromotionIsShownOnceForAVisitToTheMenu()
    {
        var promotion = new PromotionTitleMessageData { Title = "Half price", ExpireDateIsolated = "01/01/2999" };
        Server.Content.News.Clear();
        var over = new PromotionTitleMessageData { Title = "Over", ExpireDateIsolated = "01/01/2001" };
        Server.Content.News.Add(new() { NewsId = "later", Timestamp = new(2998, 1, 1), Body = Json.Write(promotion) });
        Server.Content.News.Add(new() { NewsId = "broken", Timestamp = new(2020, 1, 3), Body = "not readable" });
        Server.Content.News.Add(new() { NewsId = "over", Timestamp = new(2020, 1, 2), Body = Json.Write(over) });
        Server.Content.News.Add(new() { NewsId = "sale", Timestamp = new(2020, 1, 1), Body = Json.Write(promotion) });

        SignIn();
        Assert.Equal("Half price", Popup!.MessageTitle!.Value);
        Tap(Key.Escape);
        Windows.WindowShow(MenuWindows.MainLobby);
        Seconds(1);

        Assert.Null(Popup);
    }

    [Theory]
    [InlineData("06/11/2030", "", "", true)]
    [InlineData("06/10/2030", "", "", false)]
    [InlineData("", "", "", false)]
    [InlineData("06/11/2030", "owned", "true", true)]
    [InlineData("06/11/2030", "owned", "false", false)]
    [InlineData("06/11/2030", "other", "true", false)]
    [InlineData("06/11/2030", "other", "yes", true)]
    public void APromotionNeedsItsDateAndItsCondition(string expiry, string item, string wanted, bool isAllowed)
    {
        var promotion = new PromotionTitleMessageData
        {
            ExpireDateIsolated = expiry,
            ShowConditionType = item == "" ? "" : "has item",
            ShowCondition = item,
            ShowConditionValue = wanted,
        };

        Assert.Equal(isAllowed, Promotions.Refusal(promotion, new(2030, 6, 10, 8, 0, 0), static id => id == "owned") is null);
    }

    [Theory]
    [InlineData("1.0.5.40", "1.0.5.40", false)]
    [InlineData("1.0.6.1", "1.0.5.40", true)]
    [InlineData("1.0.5.40.2", "1.0.5.40", true)]
    [InlineData("1.0.5.3", "1.1.0.0", false)]
    [InlineData("1.10", "1.9", true)]
    [InlineData("1.x.9", "1.0.0", false)]
    [InlineData(null, "1.0", false)]
    public void TheFirstDifferenceDecidesWhichVersionIsNewer(string? released, string installed, bool isNewer) =>
        Assert.Equal(isNewer, Versions.IsNewer(released, installed));

    /// <summary>Servers compare the program's, players and replays know the resource's, and the title data ask for an update.</summary>
    [Fact]
    public void AllThreePlacesNameTheSameVersion() => Assert.Equal(
        (Application.Version, Application.Version),
        (BundleVersionCode.GetBundleVersionNumberOnly(), Server.Content.TitleData["ReleasedVersionCodeAndroid"]));

    [Fact]
    public void ANewerReleaseAsksForTheUpdateAndNothingLeadsPastIt()
    {
        var opened = new List<string>();
        Application.LinkOpener = link => opened.Add($"{link}");
        (Server.Content.TitleData["ReleasedVersionCodeAndroid"], Server.Content.TitleData["GooglePlayPage_URL"]) = ("99.99", "https://example.org/game");
        SignIn();
        Assert.Single(Objects.FindAll<UpdateGameMessagePrefab>());

        Tap(GamepadButton.East);
        Tap(GamepadButton.South);

        Assert.Equal(["https://example.org/game"], opened);
        Assert.IsType<UpdateGameMessagePrefab>(Popup);
        Assert.False(Application.IsQuitting);
    }

    [Fact]
    public void TheBatteryIsPolledAgainAfterTheHeaderWasHidden()
    {
        float? level = null;
        Battery.ReadLevel = () => level;
        SignIn();
        Assert.False(Header.BatteryLevel.IsActiveAndEnabled);
        Windows.WindowHide(MenuWindows.Header, force: true);
        Windows.WindowShow(MenuWindows.Header);

        level = 0.4f;
        Seconds(5.1f);

        Assert.Equal((true, 0.4f), (Header.BatteryLevel.IsActiveAndEnabled, Header.BatteryLevel.FillAmount));
    }

    [Fact]
    public void AnEmoteBubbleHearsOnlyItsPlayerAndStartsAnewWithEachMessage()
    {
        SignIn();
        var card = new SceneObject("Card");
        var player = card.AddComponent<UserInfoView>().Player = Get<MenuRelayManager>().Relay.LocalPlayer;
        var bubble = card.AddComponent<LobbyEmoteMessageNotification>();
        (bubble.messageGroup, bubble.textComponent) = (card.AddComponent<CanvasGroup>(), card.AddComponent<Text>());

        foreach (var (sender, text) in new[] { (player.ActorNumber, "hello"), (player.ActorNumber, "nice"), (player.ActorNumber + 1, "oops") })
        {
            NotificationMessageManager.QueueMessage.Invoke(new(sender, 0, false, text));
            Seconds(1.25f);
        }

        Assert.Equal("nice", bubble.textComponent.Value);
        Assert.Equal(0.5f, bubble.messageGroup.Alpha, 0.05f);
    }
}
