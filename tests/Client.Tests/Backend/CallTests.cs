using Thornmaw.Services;
using Xunit;

namespace Thornmaw.Client.Tests.Backend;

public sealed class CallTests : OnlineGame
{
    public CallTests() => SignIn();

    [Fact]
    public void TheServersAnswersFitTheirRecords()
    {
        Await(Account.RefreshModsCosts());
        var price = Account.ModCosts!.speedTable![0].Cost;
        var upgrade = Await(PromiseCloudScript.PurchaseModUpgrade(new() { Keys = [UpgradeableStatType.speedTable], Values = [1], Cost = price }))!;
        Assert.Equal((true, 1, 0), (upgrade.Success, upgrade.UpdateMod.Speed, upgrade.UpdateMod.Health));

        var chest = Await(PromiseCloudScript.RequestDailyChest())!;
        Assert.NotEmpty(chest.DailyChestReward!.Reward!);
        Assert.NotEmpty(Await(PromiseCloudScript.RequestWatchAdReward())!.WatchAdReward!.Reward!);
        // All three have paid or cost something, so none may be carried out twice after a cut.
        Assert.Equal(3, Server.CountRequests("OnceRequest"));
        Await(Account.RefreshPlayerAccountData());
        Assert.Equal((1, chest.DailyChestTime), (Account.Mods.Speed, Account.DailyChestTime));

        var other = Server.AddPlayer("Fern").Accounts.BackendId;
        Assert.StartsWith("Fern", Assert.Single(Await(PromiseCloudScript.GetPlayerProfiles([other]))!).DisplayName);
        Assert.Equal(Server.Content.Start.Rating, Await(PromiseCloudScript.GetUserInfo(other))!.ELO);
        Assert.Equal(1, Await(PromiseCloudScript.UpdateIndividualRank(new() { Tier = 5 }))!.Tier);
    }

    [Fact]
    public void ARefusedScriptRejectsWithItsSentence()
    {
        var failure = Assert.Throws<BackendErrorException>(() => Await(PromiseCloudScript.RequestMissionChest("none")));
        Assert.Equal((ServiceError.ScriptFailed, "There is no such mission."), (failure.Code(), failure.PlayerMessage()));
        Assert.Equal("UpgradeModRequest.Keys was null", PromiseCloudScript.PurchaseModUpgrade(new()).Error!.Message);
    }

    [Fact]
    public void WhatIsWrittenIsThereWhenTheCallerGoesOnAndAfterARestart()
    {
        Account.LoadoutConfig.First(LoadoutConfig.Skin)!.ItemId = "pyro";
        Await(PromiseCloudScript.PurchaseItem(Get<ShopService>().FindOffer("specials", "loading_nexus")!));
        Await(Account.RefreshUserInventoryAndCurrency());
        Account.LoadoutConfig.First(LoadoutConfig.LoadingScreen)!.ItemId = "loading_nexus";
        Account.SaveLoadout();
        var episodes = Account.UpdateMissionProgress("hunt", new() { EpisodesCompleted = 2, Status = MissionStatus.GrantRewards })
            .Then(() => Account.GetMissionProgress("hunt").EpisodesCompleted);
        Assert.Equal(2, Await(episodes));
        Assert.Equal(1, Server.CountRequests("GrantRewards"));
        Await(Account.ChangeDisplayName("Rex"));
        Assert.Equal("Cannot change name to the same name!", Account.ChangeDisplayName("Rex").Error!.Message);

        Restart();
        Assert.Equal(("pyro", "loading_nexus", "Rex"),
            (Account.LoadoutConfig.First(LoadoutConfig.Skin)!.ItemId, Account.LoadoutConfig.First(LoadoutConfig.LoadingScreen)!.ItemId, Account.Nickname));
    }

    [Fact]
    public void WhatIsSavedDuringACutReachesTheServerAfterwards()
    {
        Server.Stop();
        Until(() => !Get<ServerConnection>().IsSignedIn);
        Account.LoadoutConfig.First(LoadoutConfig.Skin)!.ItemId = "pyro";
        Account.SaveLoadout();
        Assert.Throws<BackendErrorException>(() => Await(Account.UpdateMissionProgress("hunt", new() { EpisodesCompleted = 2 })));
        Assert.Throws<BackendErrorException>(() => Await(Account.UpdateMissionProgress("swim", new() { EpisodesCompleted = 1 })));
        Errors.Clear();

        Server.Start();
        Until(() => Get<ServerConnection>().IsSignedIn);
        Seconds(0.5f);
        Restart();
        Assert.Equal(("pyro", 2, 1), (Account.LoadoutConfig.First(LoadoutConfig.Skin)!.ItemId,
            Account.GetMissionProgress("hunt").EpisodesCompleted, Account.GetMissionProgress("swim").EpisodesCompleted));
    }

    [Fact]
    public void AnUnloadedAccountIsForgottenAndHearsNoMoreAnswers()
    {
        var (loaded, waiting) = (new PlayerAccountData(), new PlayerAccountData());
        loaded.Enable();
        Await(loaded.RefreshPlayerAccountData());
        Assert.NotEmpty(loaded.Inventory);

        loaded.Disable();
        waiting.Disable();
        Await(Account.RefreshPlayerAccountData());

        Assert.Equal((null, "", 0), (loaded.BackendId, loaded.DisplayName, loaded.Inventory.Count()));
        Assert.Equal("Player Account Data was unloaded before player logged in", waiting.PromiseLoaded.Error!.Message);
    }

    [Fact]
    public void CataloguesAfterAFailedOneAreNotAskedFor()
    {
        var (camps, maps) = (Server.CountRequests("\"Camps\""), Server.CountRequests("\"Maps\""));
        PromiseCloudScript.OnGetCatalog.AddListener((name, _) =>
        {
            Trace.Add(name);
            Server.Refused.Add("GetCatalogItems");
        });
        Assert.Throws<BackendErrorException>(() => Await(PromiseCloudScript.FetchAllCatalogs(["Abilities", "Camps", "Maps"])));
        Assert.Equal(["Abilities"], Trace);
        Assert.Equal((camps + 1, maps), (Server.CountRequests("\"Camps\""), Server.CountRequests("\"Maps\"")));
    }

    [Fact]
    public void FriendsAreAddedTwiceWithoutHarmAndStrangersGetAPopup()
    {
        var friend = Server.AddPlayer("Fern").Accounts.BackendId;
        Await(PromiseCloudScript.AddFriend(friend));
        Await(PromiseCloudScript.AddFriend(new FriendRequest { FriendTitleDisplayName = Account.Friends[0].Profile.DisplayName }));
        Assert.Equal((friend, null), (Assert.Single(Account.Friends).FriendBackendId, Popup));

        Await(PromiseCloudScript.AddFriend("nobody"));
        Assert.Equal("Player Not Found", Popup!.MessageTitle!.Value);
        Await(PromiseCloudScript.RemoveFriend(friend));
        Assert.Empty(Account.Friends);
    }

    [Fact]
    public void TheDeviceIsRegisteredForPushOnceAndAFailureIsReported()
    {
        Assert.Equal((1, 1), (Server.CountRequests("RegisterForPush"), Server.CountRequests("User_Login_Success")));
        var push = Get<PushNotificationService>();
        push.OnPushMessage.AddListener((body, _) => Trace.Add(body));
        push.Messaging.MessageReceived.Invoke(new("", new("Title", "without an id")));
        push.Messaging.MessageReceived.Invoke(new("1", new("Title", "heard")));
        push.OnPushError.AddListener(_ => Trace.Add($"failures noted: {Server.CountRequests("Push_Registration_Failed")}"));
        Server.Refused.Add("RegisterForPush");
        push.RegisterForPushNotifications();
        Frames(5);
        Assert.Equal(["heard", "failures noted: 1"], Trace);
    }
}
