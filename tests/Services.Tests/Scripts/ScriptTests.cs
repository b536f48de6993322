using System.Text.Json;
using Xunit;

namespace Thornmaw.Services.Tests;

/// <summary>The main path and the refusal of every script that needs no match; those that do are in <see cref="RefereeTests"/>.</summary>
public sealed class ScriptTests
{
    private static readonly Lazy<ServerContent> Content = new(ReadContent);

    /// <summary>Scripts that run before, the script and its parameter, a part of its answer, and whether the account changes.</summary>
    [Theory]
    [InlineData("", "OnLogin_InitPlayerStatistics", "{}", "", false)]
    [InlineData("", "OnLogin_InitPlayerData", "{}", "", false)]
    [InlineData("", "OnLogin_InitPlayerInventory", "{}", "", false)]
    [InlineData("", "GetPlayerProfiles", """{"BackendIds":["SELF","nobody"]}""", """[{"PlayerId":"SELF","DisplayName":"Guest""", false)]
    [InlineData("", "FetchUserInfoRequest", """{"UserBackendId":"SELF"}""", """{"ELO":1000,"Tier":1,"Level":1,""", false)]
    [InlineData("", "UpdateIndividualRank", """{"Tier":5,"ELO":3000,"MaxTier":5}""", "\"ELO\":1000,\"MaxELO\":1000,\"Tier\":1,\"MaxTier\":1", false)]
    [InlineData("", "CheckIfAllowedPromo", """{"NewsId":"no-such"}""", """{"success":false}""", false)]
    [InlineData("", "GetModsUpgradeTable", "{}", """{"speedTable":[{"Cost":100,"Amount":1},{"Cost":140,"Amount":2}""", false)]
    [InlineData("", "PurchaseModUpgrade", """{"Keys":[2,"armorTable"],"Values":[2,1]}""", "\"Health\":0,\"Attack\":2,\"Armor\":1", true)]
    [InlineData("spend", "PurchaseModUpgrade", """{"Keys":[2],"Values":[1]}""", """{"Success":false""", false)]
    [InlineData("", "RequestBattleChest", "{}", """{"Level":1,"Reward":[{""", true)]
    [InlineData("level", "RequestBattleChest", """{"autoReward":true}""", """{"Level":2,"Reward":[{""", true)]
    [InlineData("", "RequestMissionChest", """{"GUID":"field-guide"}""", "\"Reward\":[{", true)]
    [InlineData("", "RequestDailyChest", "{}", "\"Reward\":[{", true)]
    [InlineData("again tomorrow", "RequestDailyChest", "{}", "\"Reward\":[{", true)]
    [InlineData("again tomorrow", "RequestWatchAdReward", "{}", "\"Reward\":[{", true)]
    [InlineData("", "GrantTutorialReward", """{"Guid":"a step","ItemId":"GE","Amount":9999}""", """{"Type":0,"Id":"GO","Value":50}""", true)]
    [InlineData("", "SpendCurrency", """{"VirtualCurrency":"GO","Amount":1}""", """{"Balance":4999}""", true)]
    [InlineData("", "ProcessRealtimeDatabaseEvents", "{}", "", false)]
    [InlineData("", "ResetSingleChallenges", "{}", "", false)]
    public void AScriptAnswers(string before, string script, string parameter, string answer, bool changesAccount)
    {
        var (result, hasChanged, self) = Run(before, script, parameter);
        Assert.Null(result.Error?.Message);
        Assert.Contains(answer.Replace("SELF", self), result.FunctionResult?.GetRawText() ?? "");
        Assert.Equal(changesAccount, hasChanged);
    }

    [Theory]
    [InlineData("", "NoSuchScript", "{}", "There is no script 'NoSuchScript'.")]
    [InlineData("", "GetPlayerProfiles", """{"BackendIds":null}""", "This is no ProfilesRequest")]
    [InlineData("", "FetchUserInfoRequest", """{"UserBackendId":"nobody"}""", "There is no such player.")]
    [InlineData("", "UpdateIndividualRank", """{"Tier":"top"}""", "This is no TierProgressData")]
    [InlineData("", "PurchaseModUpgrade", """{"Keys":[0],"Values":[6]}""", "The next ranks open when")]
    [InlineData("", "PurchaseModUpgrade", """{"Keys":[7],"Values":[1]}""", "There is no stat")]
    [InlineData("", "PurchaseModUpgrade", """{"Keys":[0,1],"Values":[1]}""", "Each stat needs its number of ranks.")]
    [InlineData("again", "RequestBattleChest", "{}", "There are not enough battle tokens.")]
    [InlineData("", "RequestBattleChest", """{"autoReward":true}""", "This level's chest has been opened.")]
    [InlineData("level again", "RequestBattleChest", """{"autoReward":true}""", "This level's chest has been opened.")]
    [InlineData("", "RequestMissionChest", """{"GUID":"no-such"}""", "There is no such mission.")]
    [InlineData("", "RequestMissionChest", """{"GUID":"rank-hatchling"}""", "The mission is not finished.")]
    [InlineData("again", "RequestMissionChest", """{"GUID":"field-guide"}""", "This mission has been rewarded.")]
    [InlineData("again", "RequestDailyChest", "{}", "Come back in")]
    [InlineData("again", "RequestWatchAdReward", "{}", "Come back in")]
    [InlineData("", "GrantTutorialReward", """{"Guid":"no-such"}""", "This step gives nothing.")]
    [InlineData("again", "GrantTutorialReward", """{"Guid":"a step"}""", "This step has been rewarded.")]
    [InlineData("", "SpendCurrency", """{"VirtualCurrency":"GO","Amount":-5}""", "Only an amount of gems or gold can be spent.")]
    [InlineData("", "SpendCurrency", """{"VirtualCurrency":"GO","Amount":5001}""", "Insufficient funds")]
    [InlineData("", "ParseEndGameStatsAndRewardSingle", """{"Winner":1}""", "The server knows of no match")]
    [InlineData("", "PostGameUpdatePlayerRank", """{"Winner":1}""", "The server knows of no match")]
    [InlineData("", "AddUserMatchHistory", """{"Winner":1}""", "The server knows of no match")]
    public void ARefusedScriptSaysWhyAndChangesNothing(string before, string script, string parameter, string reason)
    {
        var (result, hasChanged, _) = Run(before, script, parameter);
        Assert.StartsWith(reason, result.Error?.Message);
        Assert.False(hasChanged);
    }

    [Fact]
    public void TheNewestNewsComeFirstWithoutWhatIsTooEarlyOrHasBeenSeen()
    {
        var content = ServerContent.Read();
        content.News.Clear();
        content.News.AddRange([new() { NewsId = "old" }, News("veterans", 2, needed: 9), News("once", 3, isOnce: true), News("new", 4)]);
        using var server = new DrivenServer(content);
        var player = server.Join();
        Assert.Equal(["new", "once", "old"], Offered());
        foreach (var id in (string[])["once", "new"])
            Assert.True(player.Run("CheckIfAllowedPromo", new PromotionRequest { NewsId = id }).GetProperty("success").GetBoolean());
        Assert.Equal(["new", "old"], Offered());

        IEnumerable<string> Offered() => player.Call<TitleNewsResult>("GetTitleNews").News.Select(static item => item.NewsId);

        static TitleNewsItem News(string id, int day, int needed = 0, bool isOnce = false) =>
            new() { NewsId = id, Timestamp = new(2026, 1, day), MatchesNeeded = needed, IsShownOnce = isOnce };
    }

    [Fact]
    public void WhatTheSeasonPaysANewAccountComesOnTopOfItsStart()
    {
        var content = ServerContent.Read();
        content.Start.Data["PassLevel"] = "30";
        using var server = new DrivenServer(content);
        var paid = content.PassRewards.Where(static reward => reward is { ItemID: "GO", Type: "standard", Season: 1 }).Sum(static reward => reward.Quantity);
        Assert.Equal((true, content.Start.Currencies["GO"] + paid), (paid > 0, server.Join().Gold));
    }

    [Fact]
    public void WhoIsOnlineWhenASeasonBeginsBuysItsPassAndIsPaidNoLevelOfTheLastOne()
    {
        var content = ServerContent.Read();
        (content.Start.Data["PassLevel"], content.Start.Currencies["GE"]) = ("30", 450);
        content.Start.Items.Add("battle_pass");
        content.PassRewards.ForEach(static reward => reward.Season = 2);
        content.Challenges.ForEach(static challenge => challenge.Season = 2);
        using var server = new DrivenServer(content, isStored: true);
        var player = server.Join();
        content.TitleData["SeasonId"] = "2";
        server.Restart();

        player.Call<PurchaseResult>("PurchaseItem", new PurchaseRequest { StoreId = "season", ItemId = "battle_pass", VirtualCurrency = "GE", Price = 450 });
        Assert.Equal((content.Start.Currencies["GO"], 0), (player.Gold, player.Inventory.VirtualCurrency["GE"]));
        Assert.Contains(player.Inventory.Inventory, static item => item.ItemId == "battle_pass");
    }

    private static (ScriptResult Result, bool HasChanged, string Self) Run(string before, string script, string parameter)
    {
        using var server = new DrivenServer(Content.Value);
        var player = server.Join();
        var body = Json.Read<JsonElement>(parameter.Replace("SELF", player.Id));
        if (before.Contains("spend"))
            player.Run("SpendCurrency", new { VirtualCurrency = "GO", Amount = 4950 });
        if (before.Contains("level"))
            player.Run("PurchaseModUpgrade", new { Keys = new[] { 0, 1, 2, 3 }, Values = new[] { 5, 5, 5, 5 } });
        if (before.Contains("again"))
            player.Run(script, body);
        if (before.Contains("tomorrow"))
            server.Clock.Advance(TimeSpan.FromDays(1));
        var account = Json.Write(player.Info);
        return (player.TryRun(script, body), Json.Write(player.Info) != account, player.Id);
    }

    /// <summary>Has figures of its own, so that a change of the game's balance doesn't break any case.</summary>
    private static ServerContent ReadContent()
    {
        var content = ServerContent.Read();
        (content.Start.Currencies["GO"], content.Start.Currencies["BT"], content.TitleData["BattleChestUnlockCount"]) = (5000, 1000, "1000");
        (content.TitleData["ModUpgradeBaseCost"], content.TitleData["ModUpgradeCostModifier"]) = ("100", "40");
        content.FindMission("field-guide")!.StepRewards["a step"] = new() { Id = "GO", Value = 50 };
        return content;
    }
}
