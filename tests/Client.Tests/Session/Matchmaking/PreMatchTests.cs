using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Matchmaking;

public sealed class PreMatchTests : MatchmakingGame
{
    private static PlayerMatchupStateView Screen => PlayerMatchupStateView.Instance!;

    private static List<RuntimePlayer> Seats => [.. LockstepGame.RuntimeConfig!.aiPlayers!.OfType<RuntimePlayer>()];

    [Fact]
    public void BattleLeadsANewcomerStraightIntoAMatchAmongBots()
    {
        Open(isAlone: true);

        PressBattle();
        WaitForTheMatch();

        var own = Assert.Single(Seats, static seat => seat.actorID > 0);
        Assert.Equal((Account.PublicName, "carnotaurus", "hunter-drone"), (own.Username, own.CharacterData.Guid, own.KillstreakData.Guid));
        Assert.Equal((3, 3), (ViewHelper.redHeroViews.Count, ViewHelper.blueHeroViews.Count));
        Assert.Equal("", StoredRoom.Name);
    }

    [Fact]
    public void FriendsSeeEachOtherAndCannotReadyWithTheSameSkin()
    {
        OpenAsVeteran();
        var friend = Players(1)[0];
        PressBattle();
        Seconds(0.5f);
        friend.PressBattle();
        Until(static () => Screen.GroupPlayerVisualizerSlots[1].ReadyMark.ActiveSelf);
        Assert.Equal((friend.Name, "pyro"), (Screen.GroupPlayerVisualizerSlots[1].NameTag.Value, Screen.GroupPlayerVisualizerSlots[1].Figure.Skin!.Guid));
        Assert.Equal("waiting", Screen.GroupPlayerVisualizerSlots[2].NameTag.Value);

        Click(Card("pyro"));
        Assert.Equal(("Taken", false), (Screen.ReadyButton.Label, Screen.ReadyButton.Interactable));
        Click(Card("duskraptor"));
        Click(Screen.ReadyButton);

        // Nobody else is on the server, so nobody waits for the countdown.
        Until(static () => Screen.GroupPlayerVisualizerSlots[2].Figure.Skin is not null, seconds: 1);
        WaitFor(() => friend.Roster is not null, seconds: 4);
        Assert.Contains((Account.PublicName, Services.RelayTeam.Red, "duskraptor", false), friend.Roster!);
    }

    [Fact]
    public void OfTwoWhoAreForcedToOneSkinTheLaterSeatTakesAnother()
    {
        OpenAsVeteran();
        var friend = Players(1)[0];
        PressBattle();
        Seconds(0.5f);
        friend.PressBattle(choosesAtOnce: false);
        Click(Card("pyro"));
        WaitFor(() => friend.Roster is not null);

        var humans = friend.Roster!.Where(static seat => !seat.IsBot).Select(static seat => seat.Skin).ToList();
        Assert.Equal((2, 1), (humans.Count, humans.Count(static skin => skin == "pyro")));
    }

    [Fact]
    public void KeysAloneChooseAndWhoeverDoesNotReadyPlaysTheSelectedSkin()
    {
        OpenAsVeteran();
        PressBattle();
        Seconds(0.5f);

        foreach (var _ in Screen.Skins.Characters)
            Tap(Key.Right);
        Tap(Key.Return);
        var chosen = Screen.Skins.Characters[^1];
        Assert.True(chosen.Card.Chosen.ActiveSelf);
        Until(static () => Screen.CountDownTimer.Value == "08", seconds: 2);
        WaitForTheMatch();

        Assert.Equal(chosen.ItemId, Assert.Single(Seats, static seat => seat.actorID > 0).CharacterData.Guid);
        Assert.Equal(6, Seats.Count);
    }

    [Fact]
    public void EscapeClosesTheDetailsFirstAndThenLeavesTheGroup()
    {
        OpenAsVeteran();
        var friend = Players(1)[0];
        PressBattle();
        Seconds(0.5f);
        friend.PressBattle(choosesAtOnce: false);
        Click(Screen.InfoButton);
        Until(static () => Shows(Screen.Skins.Characters[0].SkinDataAsset.BasicAbility!.CatalogItem.DisplayName));

        Tap(Key.Escape);
        Seconds(0.5f);
        Assert.Equal(RozarozirState.HaveGroup, Matchmaking.State);
        Tap(Key.Escape);
        Seconds(0.5f);

        Assert.False(Windows.IsActive(MenuWindows.PreMatch));
        Assert.Equal(PlayerOnlineState.Online, Account.PlayerState);
        Assert.Equal("~RoomCreator", friend.Service.MyNameInGroup);
    }

    [Fact]
    public void AGamepadReachesTheLastOfSevenSkinsAndCanTakeItsChoiceBack()
    {
        Server.Content.Start.Items.AddRange(["tracker", "scientist", "pyro-frost", "duskraptor-jade"]);
        OpenAsVeteran();
        Players(1);
        PressBattle();
        Seconds(0.5f);

        foreach (var button in new[] { GamepadButton.South, GamepadButton.South, GamepadButton.Left, GamepadButton.South })
        {
            Tap(button);
            Seconds(0.3f);
        }
        Assert.Equal("Page 3", Screen.Skins.CharacterPagedView.CurrentTitle);
        Click(Screen.ReadyButton);
        Until(static () => Matchmaking.GetCurrentSkinId() == Screen.Skins.Characters[6].ItemId, seconds: 1);
        Tap(GamepadButton.South);

        Until(static () => Matchmaking.GetCurrentSkinId() is null && Screen.ReadyButton.IsActiveAndEnabled, seconds: 1);
    }

    [Theory]
    [InlineData(RozarozirState.Entry, 0)]
    [InlineData(RozarozirState.HaveGroup, 0.5f)]
    [InlineData(RozarozirState.ConnectToRelay, 0.5f)]
    public void ALineThatIsCutLeadsBackToAHomeFromWhichTheNextSearchWorks(RozarozirState step, float secondsLater)
    {
        OpenAsVeteran();
        PressBattle();
        WaitFor(() => Matchmaking.State == step);
        Seconds(secondsLater);

        Get<ServerConnection>().Client.CutLine();
        WaitFor(static () => !Windows.IsActive(MenuWindows.PreMatch), seconds: 3);
        Seconds(3);
        Assert.Equal("Failed to enter battle", Popup?.MessageTitle?.Value);
        Popup!.Back();
        Errors.RemoveAll(static error => error.Contains("Relay", StringComparison.Ordinal));

        PressBattle();
        Click(Screen.ReadyButton);
        WaitFor(static () => Matchmaking.State == RozarozirState.Complete, seconds: 4);
    }

    /// <summary>The master names other bots each time, so no single step takes long.</summary>
    [Fact]
    public void AMasterWhoseBotsAreAlwaysRefusedGetsHomeWithinAMinuteAndPlaysTheNextMatch()
    {
        Open();
        Server.Refused.Add("ChangeRoom");
        PressBattle();
        WaitFor(static () => Popup is not null && !Windows.IsActive(MenuWindows.PreMatch), seconds: 65);
        Assert.Equal(("Failed to enter battle", null), (Popup!.MessageTitle!.Value, Find("Loading screen/Content")));
        Popup.Back();

        Server.Refused.Clear();
        PressBattle();
        WaitForTheMatch();
    }

    [Theory]
    [InlineData("[]")]
    [InlineData("""[{"Skin":"pyro","Team":9},{"Skin":"pyro","Team":1,"Killstreak":"pyro"}]""")]
    public void AMasterWhoNamesWrongBotsAndNeverStartsCostsNobodyTheMatch(string bots)
    {
        OpenAsVeteran();
        var spoiler = Players(1)[0];
        MatchServices.Relay!.Disconnect();
        PressBattle();
        spoiler.PressBattle();
        WaitFor(() => spoiler.Relay.IsMasterClient);
        spoiler.IsFrozen = true;
        spoiler.Relay.SetTeam(RelayTeam.Red);
        spoiler.ReadyForGame();
        spoiler.Relay.CurrentRoom!.SetCustomProperties(new() { [RoomKeys.BotPlayers] = bots, [RoomKeys.ExpectedUserCount] = 2 });

        WaitForTheMatch();
        Assert.Equal((3, 3), (ViewHelper.redHeroViews.Count, ViewHelper.blueHeroViews.Count));
    }

    [Fact]
    public void AWatcherIsLedIntoTheRunningMatchOfTheObservedPlayer()
    {
        var friend = PlayWithAFriend();
        var (friendId, seed) = (friend.Id, LockstepGame.RuntimeConfig!.Seed);
        MakeNewAccountsDevelopers();
        Restart("watcher");

        Get<IRealtimeDatabaseService>().ObservePlayer(friendId);
        WaitForTheMatch();

        Assert.True(LockstepGame.WatchingMatch);
        Assert.Equal(seed, LockstepGame.RuntimeConfig!.Seed);
        Assert.Null(Popup);
    }

    [Fact]
    public void AWatcherWaitsAsLongAsTheyLikeAndIsAPlayerAgainAfterLeaving()
    {
        Open();
        Get<IRealtimeDatabaseService>().ObservePlayer(Players(1)[0].Id);
        Step(60, seconds: 1);
        Assert.Contains(Find("Watching/Tips")!.GetComponent<Text>()!.Value, Get<TitleData>().LoadingTips!["en-US"]);

        Click(Screen.LeaveButton);
        PressBattle();
        WaitFor(static () => Matchmaking.State == RozarozirState.Complete, seconds: 1);

        Assert.False(LockstepGame.IsSpectator);
    }

    private static Engine.Button Card(string skin) => Screen.Skins.Characters.First(character => character.ItemId == skin).Card.Button;
}
