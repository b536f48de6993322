using Xunit;

namespace Thornmaw.Client.Tests.Backend;

public sealed class PresenceTests : OnlineGame
{
    public PresenceTests() => SignIn();

    private static IRealtimeDatabaseService Database => Get<IRealtimeDatabaseService>();

    [Fact]
    public void TwoPlayersSeeEachOtherUntilOneIsGone()
    {
        var other = Server.AddPlayer("Fern");
        var theirs = new RealtimeDatabaseService(other.Database.Root);
        var (self, meSeenByThem) = (theirs.GetPlayerReference(other.Accounts.BackendId), theirs.GetPlayerReference(Account.BackendId!));
        self.State = PlayerOnlineState.Online;
        self.CleanPlayerOnDisconnect();
        var themSeenByMe = Database.GetPlayerReference(self.BackendId);
        Until(() => (meSeenByThem.State, themSeenByMe.State) == (PlayerOnlineState.Online, PlayerOnlineState.Online), 1);

        // A cut in the middle of a match does not leave the player offline.
        Account.PlayerState |= PlayerOnlineState.InGame;
        Database.ReceivedMatchId("match 7");
        Frames(3);
        Get<ServerConnection>().Client.CutLine();
        Until(() => meSeenByThem is { State: PlayerOnlineState.Offline, MatchId: "0" }, 1);
        Until(() => meSeenByThem is { State: PlayerOnlineState.Online | PlayerOnlineState.InGame, MatchId: "match 7" }, 3);

        other.Disconnect();
        Until(() => themSeenByMe.State == PlayerOnlineState.Offline, 1);
    }

    [Fact]
    public void APlayerWithTwoWindowsIsOnlineUntilBothAreClosed()
    {
        var windows = new[] { Server.AddPlayer("Fern"), Server.AddPlayer("Fern") };
        var fern = Database.GetPlayerReference(windows[0].Accounts.BackendId);
        foreach (var window in windows)
        {
            var self = new RealtimeDatabaseService(window.Database.Root).GetPlayerReference(fern.BackendId);
            self.State = PlayerOnlineState.Online;
            self.CleanPlayerOnDisconnect();
            Frames(3);
        }
        windows[1].Disconnect();
        Until(() => fern.State == PlayerOnlineState.Offline, 1);
        Until(() => fern.State == PlayerOnlineState.Online, 1);
        windows[0].Disconnect();
        Until(() => fern.State == PlayerOnlineState.Offline, 1);
    }

    [Fact]
    public void AWatchedPlayerIsFollowedIntoRealMatchesOnly()
    {
        var other = Server.AddPlayer("Fern");
        Database.OnObservedMatchFound.AddListener(Trace.Add);
        Database.ObservePlayer(other.Accounts.BackendId);
        Assert.True(LockstepGame.IsSpectator);
        foreach (var matchId in new[] { "0", "Fake local match", "match 7" })
        {
            other.Database.Root.Child($"Players/{other.Accounts.BackendId}/matchId").SetValue(matchId);
            Frames(2);
        }
        Assert.Equal(["match 7"], Trace);
        Assert.True(Shows("went into a fake local match"));
    }

    [Fact]
    public void InvitesArriveInOrderAndGoOneByOne()
    {
        var self = Database.LocalPlayerReference!;
        foreach (var squad in new[] { "a", "b", "a" })
            self.AddSquadInvite(squad);
        Frames(3);
        self.RemoveSquadInvite("a");
        Frames(3);
        Assert.Equal(["b", "a"], self.SquadInvites);
        self.ClearSquadInvites();
        Frames(3);
        Assert.Empty(self.SquadInvites);
    }

    [Fact]
    public void TheSeasonsListsArriveWithTheSignIn()
    {
        var title = Get<TitleData>();
        Assert.Equal(Server.Content.Challenges.Select(challenge => challenge.ChallengeDescription), title.Challenges.Select(one => one.ChallengeDescription));
        Assert.Equal(Server.Content.PassRewards.Count, title.BattlePassRewards.Count);
        Assert.All(title.Challenges, challenge => Assert.Single(Account.PlayerChallengesProgress, progress => progress.Equals(challenge)));
    }

    [Fact]
    public void ANewSeasonIsFollowedWhileTheGameRuns()
    {
        Server.Stop();
        Until(() => !Get<ServerConnection>().IsSignedIn);
        Server.Content.TitleData["SeasonId"] = "2";
        Server.Content.Challenges.Add(new() { Key = "playerKilled", KeyMax = 1, RewardType = "Stars", Season = 2, Type = "standard", Week = 1 });
        Server.Start();
        Until(() => Get<ServerConnection>().IsSignedIn);
        Await(Get<BackendManager>().Login(null));
        Until(() => Account.PlayerChallengesProgress is [{ Season: 2 }], 1);
    }
}
