using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Thornmaw.Services;
using Xunit;

namespace Thornmaw.Client.Tests.Backend;

/// <summary>Account and title data, fed with answers that no server has to give.</summary>
public sealed class AccountTests : EngineTest
{
    private readonly PlayerAccountData _account = new() { DefaultLoadoutItems = Items("Skin:a Emote:x Emote:y Killstreak:k LoadingScreen:l") };
    private readonly TitleData _title = new();

    public AccountTests()
    {
        _title.Enable();
        _account.Enable();
    }

    [Fact]
    public void EventsWaitForTheFirstWholeAnswerWhichIsAnnouncedOnce()
    {
        _account.OnUserDataChanged.AddListener(() => Trace.Add("data"));
        _account.OnUserCurrencyChanged.AddListener(() => Trace.Add("currency"));
        _account.OnPlayerAccountDataChanged.AddListener(() => Trace.Add("any"));
        PromiseCloudScript.OnGetUserData.Invoke(null, Data(("Level", "2")));
        Assert.Empty(Trace);
        Receive();
        Assert.Equal(["any", "data", "any", "currency", "data"], Trace);

        _account.SetPendingUserCurrency("GO", -100);
        Assert.Equal(400, _account.BalanceOf("GO"));
        Trace.Clear();
        Receive();
        Assert.Equal(["currency", "data", "any"], Trace);
        Assert.Equal(500, _account.BalanceOf("GO"));
    }

    [Fact]
    public void AnUnreadableValueKeepsItsOldOneAndStopsNoOther()
    {
        Receive(("Level", "7"), ("XP", "30"), ("DevTag", "Developer"), ("EULA_Date", "02/03/2027"),
            ("MissionsProgress", """{"one":{"Status":"Completed"},"two":{"Status":1},"three":{}}"""));
        Assert.Equal((7, "Developer", 1, new DateTime(2027, 2, 3)), (_account.Level, _account.DevTag, _account.WeekId, _account.EULA_Date));
        Assert.Equal([MissionStatus.Completed, MissionStatus.Unlocked, MissionStatus.Locked],
            _account.GetAllMissionProgress().Values.Select(one => one.Status));

        PromiseCloudScript.OnGetUserData.Invoke("somebody else", Data(("Level", "50")));
        Receive(("Level", "seven"), ("StarCount", "4"), ("LoadoutConfig", """{"ConfigItems":[null],"Slots":null}"""));
        Assert.Equal((7, 4, 0), (_account.Level, _account.StarCount, _account.XP));
        Assert.Contains("'Level'", Assert.Single(Errors));
        Errors.Clear();
    }

    [Theory]
    [InlineData("", "Skin:a Emote:x Emote:y Killstreak:k LoadingScreen:l")]
    [InlineData("Skin:b Emote:x LoadingScreen:m", "Skin:b Emote:x LoadingScreen:m Emote:x Killstreak:k")]
    [InlineData("Skin:unowned Emote:y Emote:y Killstreak:", "Emote:y Emote:y Skin:a Killstreak:k LoadingScreen:l")]
    public void ALoadoutKeepsWhatIsOwnedAndIsToppedUp(string stored, string expected)
    {
        Receive(("LoadoutConfig", Json.Write(new LoadoutConfig { ConfigItems = Items(stored) })), ("MatchHistory", """{"History":[]}"""));
        _account.LoadoutConfig.AddItem("y", "Emote");
        Assert.Equal(expected, string.Join(' ', _account.LoadoutConfig.ConfigItems.Select(item => $"{item.Type}:{item.ItemId}")));

        // Screens edit the items in place, which must not reach the defaults.
        _account.LoadoutConfig.First("Killstreak")!.ItemId = "edited";
        Assert.Equal("k", _account.DefaultLoadoutItems[3].ItemId);
    }

    [Fact]
    public void ARefreshWhileTheLoadoutIsEditedKeepsTheEdits()
    {
        (string, string) stored = ("LoadoutConfig", Json.Write(new LoadoutConfig { ConfigItems = Items("Skin:a Killstreak:k") }));
        Receive(stored, ("MatchHistory", """{"History":[]}"""));
        _account.LoadoutConfig.First("Skin")!.ItemId = "b";
        Receive(stored);
        Assert.Equal("b", _account.LoadoutConfig.First("Skin")!.ItemId);

        // Another account's loadout has nothing to do with it.
        Receive("somebody else", stored);
        Assert.Equal("a", _account.LoadoutConfig.First("Skin")!.ItemId);
    }

    [Theory]
    [InlineData("Rex the 2nd", null)]
    [InlineData("SixteenLettersOk", null)]
    [InlineData("SeventeenLettersNo", "That name is too long!")]
    [InlineData("  ", "You can't have a blank name")]
    [InlineData("Rex  two", "Only Alphanumeric characters and single spaces are allowed")]
    [InlineData("Rex\n", "Only Alphanumeric characters and single spaces are allowed")]
    public void NamesAreChecked(string name, string? fault) => Assert.Equal(fault, _account.PromiseDisplayNameValid(name).Error?.Message);

    [Theory]
    [InlineData("Rex00042", "Rex", "00042")]
    [InlineData("R212345", "R2", "12345")]
    [InlineData("Guest00000", "Guest00000", "")]
    [InlineData("Rex", "Rex", "")]
    public void ANewNameIsSplitAndOutlastsARefreshOfBalances(string name, string nickname, string suffix)
    {
        Receive();
        PromiseCloudScript.OnLocalPlayerNameChange.Invoke(new() { DisplayName = name });
        PromiseCloudScript.OnLocalPlayerInfoPayloadUpdated.Invoke(new() { GetUserVirtualCurrency = true }, new());
        Assert.Equal((nickname, suffix), (_account.Nickname, _account.NameIDSuffix));
    }

    [Theory]
    [InlineData(5, 300, true)]
    [InlineData(9, 300, false)]
    [InlineData(9, 460, true)]
    [InlineData(10, 9999, false)]
    public void TheUpgradeMarkerLooksAtTheNextRankOfTheLevel(int rank, int gold, bool shows)
    {
        ModOption[] second = [.. Enumerable.Range(6, 5).Select(reached => new ModOption { Amount = reached, Cost = 60 + reached * 40 })];
        var table = new ModTable { armorTable = second, attackTable = second, healthTable = second, speedTable = second };
        Assert.Equal(shows, table.CanBuyAllMod(gold, new PlayerStats(10, rank, 10, 10)));
    }

    [Fact]
    public void TitleDataKeepsTextsAsTextsAndForgetsAbsentKeys()
    {
        PromiseCloudScript.OnGetTitleData.Invoke(new()
        {
            Data = new()
            {
                ["ReleasedVersionCodeAndroid"] = "1.50",
                ["Privacy_Date"] = "2027-02-03",
                ["EULA_Date"] = "",
                ["BotNames"] = "[]",
                ["Unknown"] = "{",
                ["WheelPrizes"] = """[{"DisplayName":"rare","weight":1},{"DisplayName":"never"},{"DisplayName":"common","weight":3}]""",
            },
        });
        Assert.Equal(("1.50", new DateTime(2027, 2, 3), 0), (_title.ReleasedVersionCode, _title.Privacy_Date, _title.BotNames.Count));
        Dice.Seed(1);
        var drawn = Enumerable.Range(0, 400).CountBy(_ => _title.GetPrize()!.DisplayName).ToDictionary();
        Assert.Equal(2, drawn.Count);
        Assert.InRange(drawn["rare"], 70, 130);

        PromiseCloudScript.OnGetTitleData.Invoke(new());
        Assert.Equal((null, 106, 15f, null), (_title.ReleasedVersionCode, _title.BotNames.Count, _title.MatchMatchRecoveryTimeoutPadding, _title.GetPrize()));
    }

    [Fact]
    public void ProgressIsMatchedToItsChallengeAndPickedByFilters()
    {
        var entry = new Dictionary<string, object?>
        {
            ["Amount"] = 3L,
            ["Key"] = "kills",
            ["Season"] = 1L,
            ["SingleMatch"] = false,
            ["Success"] = true,
            ["Granted"] = false,
            ["Type"] = "battle",
            ["Week"] = 2L,
        };
        var progress = DatabaseEntry.ToChallengeProgress(entry);
        Assert.True(progress.Equals(new Challenge { Key = "kills", Season = 1, Type = "battle", Week = 2 }));
        Assert.False(progress.Equals(new Challenge { Key = "kills", Season = 1, Type = "battle", Week = 3 }));
        Assert.True(new ChallengeProgressFilter(successes: [true],
            weeks: [new(IntFilter.Operator.Equals, 1), new(IntFilter.Operator.GreaterThan, 1)]) == progress);
        Assert.True(new ChallengeProgressFilter(successes: [true], granteds: [true]) != progress);

        entry["SingleMatch"] = 1L;
        Assert.Throws<FormatException>(() => DatabaseEntry.ToChallengeProgress(entry));
    }

    private static List<LoadoutConfigItem> Items(string list) =>
    [
        .. list.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(item => item.Split(':'))
            .Select(parts => new LoadoutConfigItem { Type = parts[0], ItemId = parts[1] }),
    ];

    private static Dictionary<string, UserDataRecord> Data(params (string Key, string Value)[] values) =>
        values.ToDictionary(pair => pair.Key, pair => new UserDataRecord { Value = pair.Value });

    private static void Receive(params (string Key, string Value)[] values) => Receive("me", values);

    private static void Receive(string backendId, params (string Key, string Value)[] values) => PromiseCloudScript.SetAsLocalPlayerInfo(new()
    {
        AccountInfo = new() { BackendId = backendId },
        PlayerProfile = new() { DisplayName = "Old12345" },
        UserInventory = [.. "a b x y k l m".Split(' ').Select(id => new ItemInstance { ItemId = id })],
        UserVirtualCurrency = new() { ["GO"] = 500 },
        UserData = Data(values),
    });
}
