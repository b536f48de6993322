using Thornmaw.Engine;
using Thornmaw.Services;
using Xunit;

namespace Thornmaw.Client.Tests.Lobby;

public sealed class FriendsTests : SteeredGame
{
    private static FriendsListView Screen => Objects.Find<FriendsListView>()!;

    private static string[] Listed => [.. Screen.SceneObject.GetComponentsInChildren<BrakkaPlayerUILoader>().Select(static card => card.playerName!.Value)];

    private static string Presence => Find("Items/Presence/Status")!.GetComponent<Text>()!.Value;

    [Theory]
    [InlineData(PlayedWith.Mouse)]
    [InlineData(PlayedWith.Keys)]
    [InlineData(PlayedWith.Gamepad)]
    public void AFriendIsAddedByNameFollowedLiveAndRemoved(PlayedWith device)
    {
        Device = device;
        SignIn();
        var friend = Server.AddPlayer("Ib");
        var (name, state) = (FullNameOf(friend), friend.Database.Root.Child("Players").Child(friend.Accounts.BackendId).Child("State"));
        Press("Navigation/Friends");
        Until(static () => Shows("No friends yet"));
        Assert.Contains(Account.NameIDSuffix, Screen.OwnName.Value);

        Press("Main/Add");
        Write($"{name[..^5]} {name[^5..]}");
        Until(static () => Listed is ["Ib"] && !Screen.AddFriendPanel.ActiveSelf, 2);
        Assert.Equal("offline", Presence);
        state.SetValue(1);
        state.SetOnDisconnect(0);
        Until(static () => Presence == "online", 1);
        state.SetValue(3);
        Until(static () => Presence == "in game", 1);
        friend.Disconnect();
        Until(static () => Presence == "offline", 1);

        Press("Items/Player");
        Until(() => Screen.UserInfoMessagePrefab.DisplayName.Value == name, 1);
        Assert.Equal("3 / 6", Screen.UserInfoMessagePrefab.Figures.TotalHeroes.Value);
        Assert.All(["Observe", "SquadInvite", "ClanInvite", "ClanTab", "Items/Add"], static control => Assert.Null(Find(control)));
        Press("Buttons/Remove");
        Until(static () => Listed is [] && Find("PlayerInfo") is null, 1);
        GoBack();
        Assert.True(Windows.IsActive("Header") && !Windows.IsActive("FriendsScreen"));
    }

    [Fact]
    public void ANameThatLeadsNowhereSaysWhy()
    {
        SignIn();
        Press("Navigation/Friends");
        Press("Main/Add");
        Press("Confirm");
        Assert.Equal(("Invalid input", 0), (Popup!.MessageTitle!.Value, Server.CountRequests("AddFriend")));
        GoBack();
        Screen.AddFriendNameText.Value = "Nobody12345";
        Press("Confirm");
        Until(static () => Popup?.MessageTitle!.Value == "Player Not Found", 1);
        Assert.Equal("Nobody12345", Screen.AddFriendNameText.Value);
    }

    [Fact]
    public void TwoPressesOnASlowLineAskTheServerOnce()
    {
        SignIn();
        Await(PromiseCloudScript.AddFriend(Server.AddPlayer("Ib").Accounts.BackendId));
        Press("Navigation/Friends");
        Server.Delay = TimeSpan.FromSeconds(1);
        Press("Main/Add");
        Screen.AddFriendNameText.Value = "Nobody12345";
        Press("Confirm");
        Press("Confirm");
        Seconds(3);
        Assert.Equal(1, Get<MessageManager>().ActiveMessages);
        GoBack();
        Click("AddFriend/Panel/Close");

        Press("Items/Player");
        Press("Buttons/Remove");
        Press("Buttons/Remove");
        Seconds(3);
        Assert.Equal(([], null), (Listed, Popup));
    }

    [Fact]
    public void RecentListsTheLastTenPeopleOnceAndOffersThoseWhoAreNoFriends()
    {
        SignIn();
        var ids = Enumerable.Range(0, 12).Select(number => Server.AddPlayer($"Player{(char)('A' + number)}").Accounts.BackendId).ToArray();
        Await(PromiseCloudScript.AddFriend(ids[11]));
        SetHistory([.. ids.Select(id => new[] { id, "-1", Account.BackendId!, "", ids[11] })]);
        Press("Navigation/Friends");
        Press("RecentTab");
        Until(static () => Listed.Length > 1);

        Assert.Equal(Enumerable.Range(2, 10).Select(static number => $"Player{(char)('A' + number)}"), Listed.Order());
        Assert.Equal(9, Objects.FindAll<BrakkaPlayerUILoader>().Count(static card => card.addinviteButton!.IsActiveAndEnabled));
        Press("Items/Add");
        Until(static () => Account.Friends.Count == 2, 1);
        Click(Screen.SceneObject.GetComponentsInChildren<BrakkaPlayerUILoader>()[1].profileButton!);
        Press("Buttons/Add");
        Until(static () => Account.Friends.Count == 3, 1);
    }

    [Fact]
    public void AListThatFailsCanBeTriedAgainAndALateAnswerIsDropped()
    {
        SignIn();
        SetHistory([[Server.AddPlayer("Ib").Accounts.BackendId]]);
        Press("Navigation/Friends");
        Server.Refused.Add("GetPlayerProfiles");
        Press("RecentTab");
        Until(static () => Popup?.MessageBody!.Value == "Unable to load this player list", 1);
        GoBack();
        Server.Refused.Clear();
        Press("Recent/Retry");
        Until(static () => Listed is ["Ib"], 1);

        Server.IsSilent = true;
        var older = Screen.PlayerLists[1].Reload(static player => Assert.Fail("The older load was shown."));
        var newer = Screen.PlayerLists[1].Reload();
        Server.IsSilent = false;
        Await(Promise.All(older, newer));
    }

    [Fact]
    public void ADeveloperObservesAFriend()
    {
        SignIn();
        Await(PromiseCloudScript.AddFriend(Server.AddPlayer("Ib").Accounts.BackendId));
        var data = Await(PromiseCloudScript.GetUserData(null)).Data;
        data["DevTag"] = new() { Value = "Developer" };
        Press("Navigation/Friends");
        PromiseCloudScript.OnGetUserData.Invoke(null, data);
        Press("Items/Player");
        Press("Observe");

        Until(static () => LockstepGame.IsSpectator && Windows.IsActive("MatchLobbyNew") && !Windows.IsActive("FriendsScreen"), 2);
    }

    /// <summary>Only real matches make the server write a history, so the account is told of one directly.</summary>
    private static void SetHistory(string[][] matches)
    {
        var data = Await(PromiseCloudScript.GetUserData(null)).Data;
        var history = matches.Select(static seats => new Match { RedStats = [.. seats.Select(static id => new Stats { BackendId = id })] });
        data["MatchHistory"] = new() { Value = Json.Write(new SerilizableMatchHistory { History = [.. history] }) };
        PromiseCloudScript.OnGetUserData.Invoke(null, data);
    }
}
