using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Services.Tests;

public sealed class ContentTests
{
    [Fact]
    public void TheGamesOwnContentIsSound()
    {
        var content = ServerContent.Read();
        foreach (var catalogue in new[] { "VirtualGoods", "Abilities", "Camps", "Characters", "Killstreaks", "Maps" })
            Assert.NotEmpty(content.Catalogue(catalogue));
    }

    /// <summary>A team with a tenth more of everything wins nearly always.</summary>
    [Fact]
    public void RanksHardlyCountAgainstANewcomer()
    {
        var content = ServerContent.Read();
        var veteran = new RuntimePlayer { ProfileStatBoosts = new() { AttackMod = content.Number("MaxModRank", 0) } };
        var newcomer = new RuntimePlayer();
        var modifiers = Json.Read<SerializableStatModifiers>(content.TitleData["StatModifiers"])!.ToList(Assert.Fail);
        StatModifier.ApplyAll([veteran, newcomer], [new(), new(), new(), new()], modifiers, new(GamesPlayed: 100, Seed: 7, Rating: 1000));
        Assert.InRange(veteran.ProfileStatBoosts.AttackMod - newcomer.ProfileStatBoosts.AttackMod, 1, 4);
    }

    [Theory]
    [InlineData("pyro", "\"MaxHealth\": ", "\"MaxHealth\": 1", true)]
    [InlineData("hatchling", "\"StructureDamage\": ", "\"StructureDamage\": 1", false)]
    [InlineData("strider-camp", "\"affectEntireTeam\": true", "\"affectEntireTeam\": false", false)]
    [InlineData("match-rules", "\n", "\r\n", true)]
    [InlineData("match-rules", "\"AssistTimeout\": ", "\"AssistTimeout\": 1", false)]
    public void TheFingerprintCoversWhatNoServerHandsOut(string file, string text, string changed, bool staysEqual)
    {
        var files = ServerContent.ReadMatchFiles();
        Assert.Contains(text, files.Single(one => one.Name == file).Text);
        files = files.ConvertAll(one => one.Name == file ? one with { Text = one.Text.Replace(text, changed) } : one);
        files.Reverse();
        Assert.Equal(staysEqual, ContentFingerprint.Of(files) == ContentFingerprint.Current);
    }

    [Fact]
    public void OneMoreAssetChangesTheFingerprint() => Assert.NotEqual(
        ContentFingerprint.Current,
        ContentFingerprint.Of([.. ServerContent.ReadMatchFiles(), new("another-pyro.json", """{ "basedOn": "pyro" }""")]));

    [Theory]
    [InlineData("stores.json", """{ "skins": [{ "ItemId": "no-such", "VirtualCurrencyPrices": { "GE": 1 } }] }""",
        "stores.json: store 'skins' sells 'no-such', which is no item of goods.json.")]
    [InlineData("stores.json", """{ "skins": [{ "ItemId": "pyro", "VirtualCurrencyPrices": { "BT": 1 } }] }""",
        "stores.json: 'pyro' in store 'skins' needs one price, in GE or GO.")]
    [InlineData("season.json", """{ "Challenges": [{ "Key": "jumped" }] }""", "season.json: Challenges[0].Key: no match moves the challenge 'jumped'")]
    [InlineData("season.json", """{ "Challenges": [{ "Key": "campCaptured:Boss" }] }""",
        "Challenges[0].Key: 'campCaptured' has no detail 'Boss'; there are CampMob, BossMob")]
    [InlineData("season.json", """{ "Challenges": [{ "Key": "playerKilled", "Week": 2 }, { "Key": "playerKilled", "Week": 2, "SingleMatch": true }] }""",
        "Challenges[1].Key: Challenges[0] counts 'playerKilled' in the same week and track, and only one of the two would pay.")]
    [InlineData("season.json", """{ "PassRewards": [{ "ItemID": "GO", "PassLevel": 31 }] }""", "PassRewards[0].PassLevel: the pass has the levels 1 to 30")]
    [InlineData("season.json", """{ "PassRewards": [{ "ItemID": "GO", "PassLevel": 3 }, { "ItemID": "GO", "PassLevel": 3 }] }""",
        "PassRewards[1]: a level has one reward on each track, and PassRewards[0] is there already.")]
    [InlineData("news.json", """[{ "Body": "{\"StoreId\": \"specials\", \"ItemId\": \"pyro\"}" }]""",
        "news.json: [0].Body.ItemId: store 'specials' doesn't sell 'pyro'.")]
    [InlineData("start.json", """{ "Currencies": { "GO": -1 } }""", "start.json: Currencies.GO: it can't lie below 0.")]
    [InlineData("start.json", """{ "Items": ["emote_wow"] }""", "start.json: Items: new players need a skin")]
    [InlineData("title.json", """{ "TierTable": [{ "Tier": 1, "Promote": 9, "Reward": [{ "Type": 1, "Id": "no-such" }] }] }""",
        "title.json: TierTable[0].Reward: 'no-such' is no item of goods.json.")]
    [InlineData("title.json", """{ "SeasonId": 2 }""", "season.json: SeasonId in title.json is 2, and that season has no challenges or no rewards here.")]
    [InlineData("title.json", """{ "EULA_Date": "2026-05-01" }""", "title.json: EULA_Date: nobody is asked without a page to read, which EULA_Url names.")]
    [InlineData("title.json", """{ "TierTable": [] }""", "title.json: TierTable: without tiers nobody could be in one.")]
    [InlineData("title.json", """{ "BotNames": { "One": "Rex" } }""",
        "title.json: BotNames: A list in square brackets belongs here.")]
    [InlineData("title.json", """{ "AvailableStores": ["hats"] }""", "title.json: AvailableStores: 'hats' is no store of stores.json.")]
    [InlineData("goods.json", """[{ "ItemId": "pyro" }, { "ItemId": "pyro" }]""", "goods.json: the ItemId 'pyro' stands there twice.")]
    [InlineData("goods.json", """[{ "ItemId": "pyro", "CustomData": "{\"Rarity\": zero}" }]""", "goods.json: pyro.CustomData.Rarity: 'z' is an invalid start")]
    [InlineData("goods.json", """[{ "ItemId": "pyro", "ItemClass": "Skni" }]""", "goods.json: pyro.ItemClass: there is no class 'Skni'; there are Skin, Emote")]
    [InlineData("missions.json", """[{ "Guid": "rank-apex", "NeededTier": 9 }]""", "missions.json: rank-apex.NeededTier: nobody could open it")]
    [InlineData("stores.json", "{\n\"skins\": [{ \"ItemId\": \"pyro\", \"VirtualCurrencyPrices\": { \"GE\": \"many\" } }] }",
        "stores.json: skins[0].VirtualCurrencyPrices.GE: A whole number from 0 belongs here. (line 2)")]
    [InlineData("title.json", """{ "MaxModRank": "fifty" }""", "title.json: MaxModRank: a whole number from 0 belongs here, not 'fifty'.")]
    [InlineData("chests.json", """{ "DailyChestRewardTable": { "Rows": [{ "OneOf": [{ "Id": "GO", "Weight": -1 }] }] } }""",
        "chests.json: DailyChestRewardTable.Rows[0]: 'GO' is never drawn with a Weight of -1.")]
    [InlineData("chests.json", "{}", "chests.json: DailyChestRewardTable: without a currency")]
    [InlineData("chests.json", """{ "WatchAdsRewardTable": { "Rows": [{ "OneOf": [{ "Type": 1, "Id": "pyro" }] }] } }""",
        "chests.json: WatchAdsRewardTable: without a currency")]
    [InlineData("start.json", """{ "Items": "pyro" }""", "start.json: Items: A list in square brackets belongs here.")]
    [InlineData("season.json", """{ "Challenges": [{}, { "KeyMix": 3 }] }""",
        "season.json: Challenges[1].KeyMix: There is no such field; there are ChallengeDescription, Key,")]
    [InlineData("title.json", """{ "TierTable": [{ "Promot": 9 }] }""", "title.json: TierTable[0].Promot: There is no such field; there are Tier, Title,")]
    [InlineData("title.json", """{ "StatModifiers": { "modifiers": [{ "Modifier": "CapStat" }] } }""",
        "title.json: StatModifiers.modifiers[0].Modifier: there is no modifier 'CapStat'.")]
    [InlineData("title.json", """{ "StatModifiers": { "modifiers": [{ "Modifier": "CapStats", "Data": "{\"Armour\": 7}" }] } }""",
        "title.json: StatModifiers.modifiers[0].Data.Armour: There is no such field; there are ")]
    public void AFaultIsNamedWithItsFile(string file, string text, string message)
    {
        var folder = Directory.CreateTempSubdirectory("thornmaw-content-");
        try
        {
            for (var above = new DirectoryInfo(AppContext.BaseDirectory); above is not null; above = above.Parent)
                if (Path.Combine(above.FullName, "assets", "server") is var own && Directory.Exists(own))
                    foreach (var path in Directory.GetFiles(own))
                        File.Copy(path, Path.Combine(folder.FullName, Path.GetFileName(path)), overwrite: true);
            File.WriteAllText(Path.Combine(folder.FullName, file), text);
            Assert.Contains(message, Assert.Throws<FormatException>(() => ServerContent.Read(folder.FullName)).Message);
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }
}
