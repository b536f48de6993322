using Thornmaw.Engine;
using Thornmaw.Services;
using Xunit;

namespace Thornmaw.Client.Tests.Matchmaking;

public sealed class RejoinTests : MatchmakingGame
{
    private const string RoomName = "Casual Game of two";

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AMasterWhoseGameWasKilledComesBackToTheSameHero(bool isCutOffOnTheWay)
    {
        var friend = PlayWithAFriend().Name;
        var (seed, actor) = (LockstepGame.RuntimeConfig!.Seed, MatchServices.Relay!.LocalPlayer.ActorNumber);

        Restart();
        if (isCutOffOnTheWay)
            Get<MenuRelayManager>()._OnJoinedLobby.AddOnce(ServerConnection.Require().Client.CutLine);
        Get<GamePlayConfig>().LoadsLand = false;
        Click("Rejoin screen/Rejoin");
        Until(static () => Find("Loading screen/Content") is not null);
        Assert.Contains(Objects.FindAll<HeroLayoutCard>(), card => card.HeroName?.Value == friend && card.IsReady);
        WaitForTheMatch();

        Assert.Equal((seed, actor), (LockstepGame.RuntimeConfig!.Seed, MatchServices.Relay!.LocalPlayer.ActorNumber));
        Until(static () => Find("Rejoin screen/Message") is null, seconds: 5);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoeverOpensASecondWindowMayTakeTheHeroBackInTheFirst(bool isClosed)
    {
        PlayWithAFriend();
        var actor = MatchServices.Relay!.LocalPlayer.ActorNumber;
        ServerConnection.Require().Client.Accounts.Call<object>(
            "Link", new LinkRequest { Credential = "the installation of Second" }, static _ => { }, static error => Assert.Fail(error.Report));
        Frames(4);
        var second = Server.AddPlayer("Second").Relay;
        second.Connect();
        Until(() => second.IsConnected);
        second.RejoinRoom(StoredRoom.Name);
        Until(static () => Find("Rejoin screen/Failed") is not null && Find("Rejoin screen/Prompt") is not null);
        Seconds(0.5f);
        // Closes the notice, and not the offer behind it.
        Tap(Key.Escape);
        if (isClosed)
            second.Disconnect(keepsSeat: true);

        Get<GamePlayConfig>().LoadsLand = false;
        Click("Rejoin screen/Rejoin");
        WaitForTheMatch();
        Assert.Equal((actor, false), (MatchServices.Relay!.LocalPlayer.ActorNumber, second.InRoom));
    }

    [Fact]
    public void TheNoiseOfMissedMinutesIsNotHeardAtOnce()
    {
        PlayWithAFriend();
        Restart();
        Server.Delay = TimeSpan.FromMilliseconds(100);
        // So long that heroes die and camps fall.
        Step(1700);
        Click("Rejoin screen/Rejoin");
        WaitForTheMatch();
        Assert.InRange(Objects.FindAll<AudioSource>().Count(static source => source is { IsPlaying: true, Loop: false }), 0, 4);
    }

    [Fact]
    public void EscapeClosesAnErrorThatLiesOverTheOfferAndTheSeatStays()
    {
        StoreRoomOfTwo();
        Quit();
        Boot();
        Until(static () => MessageManager.Instance is not null);
        Get<MessageManager>().ShowError("Something", "An error that came before the offer.");
        Until(static () => Find("Rejoin screen/Prompt") is not null);
        Seconds(0.5f);
        Tap(Key.Escape);
        Assert.False(MessageManager.IsAnyOpen);
        Assert.NotNull(Find("Rejoin screen/Prompt"));
        Assert.Equal(RoomName, StoredRoom.Name);

        Tap(Key.Escape);
        Assert.Equal((null, ""), (Find("Rejoin screen/Prompt"), StoredRoom.Name));
    }

    [Theory]
    [InlineData(29, true)]
    [InlineData(30, false)]
    public void ARejoinIsOfferedForHalfAnHour(int minutes, bool isOffered)
    {
        StoreRoomOfTwo();

        Server.Clock.Advance(TimeSpan.FromMinutes(minutes));
        Restart();

        Assert.Equal(isOffered, Find("Rejoin screen/Prompt") is not null);
        Assert.Equal(isOffered ? RoomName : "", StoredRoom.Name);
        Assert.False(StoredRoom.CanRejoin("the same player on another server"));
    }

    [Fact]
    public void AMatchThatWentWithItsServerIsNotOffered()
    {
        StoreRoomOfTwo();
        Quit();
        Server.Stop();
        Server.Start();
        SignIn();
        Assert.Equal((null, ""), (Find("Rejoin screen/Prompt"), StoredRoom.Name));
    }

    [Fact]
    public void ASeatThatWasGivenUpIsReportedAndTheMenuWorksOn()
    {
        var friend = StoreRoomOfTwo();
        Restart();
        friend.Disconnect(keepsSeat: true);
        Seconds(0.5f);
        Server.Clock.Advance(TimeSpan.FromMinutes(3));
        Seconds(0.5f);

        Click("Rejoin screen/Rejoin");
        Click("Rejoin screen/Failed/Close");

        Assert.Equal("", StoredRoom.Name);
        PressBattle();
        WaitFor(static () => Matchmaking.State == RozarozirState.Complete);
    }

    [Theory]
    [InlineData("Rejoin")]
    [InlineData("Leave")]
    public void HomeShowsTheGoldOfAMatchThatEndedWhileItWasOffered(string answer)
    {
        var friend = StoreRoomOfTwo();
        Restart();
        friend.Disconnect(keepsSeat: true);
        Seconds(0.5f);
        Server.Clock.Advance(TimeSpan.FromMinutes(3));
        // Stands in for the pay: the server changes the balance, and the game hears nothing of it.
        var gold = Account.BalanceOf("GO");
        ServerConnection.Require().Client.Accounts.RunScript(
            "SpendCurrency", new { VirtualCurrency = "GO", Amount = 100 }, static _ => { }, static error => Assert.Fail(error.Report));
        Seconds(0.5f);
        Assert.Equal(gold, Account.BalanceOf("GO"));

        Click($"Rejoin screen/{answer}");
        Until(() => Account.BalanceOf("GO") == gold - 100, seconds: 1);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ARejoinWaitsForAServerThatIsOutOfReachUntilThePlayerGivesUp(bool givesUp)
    {
        StoreRoomOfTwo();
        Restart();
        Seconds(0.5f);
        Server.Stop();

        Click("Rejoin screen/Rejoin");
        Seconds(3);
        Assert.Equal(RoomName, StoredRoom.Name);
        Assert.Null(Find("Rejoin screen/Message"));
        Assert.True(Shows("The server does not answer"));
        if (givesUp)
            Click("Rejoin screen/Leave");
        Server.Start();
        Seconds(12);

        // The room ended with the server, and only a player who still asks for it is told so.
        Assert.Equal(!givesUp, Find("Rejoin screen/Failed") is not null);
        Assert.Null(Find("Rejoin screen/Prompt"));
        Assert.Equal("", StoredRoom.Name);
    }

    /// <summary>The line stands, but the server is stuck.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("Leave")]
    [InlineData("Rejoin")]
    public void ARejoinWithoutAnAnswerCanBeGivenUpAndStillSucceedsLater(string press)
    {
        PlayWithAFriend();
        Restart();
        Until(static () => Find("Rejoin screen/Rejoin") is not null);
        Get<MenuRelayManager>()._OnJoinedLobby.AddOnce(() => Server.IsSilent = true);
        Click("Rejoin screen/Rejoin");
        WaitFor(static () => Shows("The server does not answer"), 35);
        if (press != "")
            Click($"Rejoin screen/{press}");
        Server.IsSilent = false;
        if (press == "Leave")
            PressBattle();
        WaitForTheMatch();
        Assert.Null(Find("Rejoin screen/Prompt"));
    }

    /// <returns>The friend in it.</returns>
    private RelayClient StoreRoomOfTwo()
    {
        Open();
        var (relay, other) = (MatchServices.Relay!, Server.AddPlayer("Other").Relay);
        foreach (var client in new[] { relay, other })
        {
            client.Connect();
            client.JoinOrCreateRoom(RoomName, RelayUtils.GetCasualRoomOptions());
            Until(() => client.InRoom);
        }
        relay.SetTeam(RelayTeam.Red);
        relay.StartMatch([1, 2], null);
        Frames(2);
        StoredRoom.Track(relay);
        return other;
    }
}
