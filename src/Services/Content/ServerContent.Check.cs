using System.Globalization;
using System.Text.Json;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Services;

public sealed partial class ServerContent
{
    internal static readonly string[] Currencies = ["GE", "GO", "BT", "KE"];
    private static readonly string[] Tracks = ["standard", "battle"];
    private static readonly string[] Chests = ["DailyChestRewardTable", "WatchAdsRewardTable", "BattleChestRewardTable"];

    /// <summary>Screens look up goods by these classes.</summary>
    private static readonly string[] ItemClasses =
        ["Skin", "Emote", "Killstreak", "LoadingScreen", "Bundle", "CurrencyPack", "BattlePass", "Episode"];

    /// <summary>The numeric settings that the server itself uses, with the lowest value that each may have.</summary>
    private static readonly (string Key, int Least)[] Numbers =
    [
        ("SeasonId", 1), ("BattlePassMaxTiers", 1), ("BattleChestUnlockCount", 0), ("MaxModRank", 0), ("ModUpgradeBaseCost", 0), ("ModUpgradeCostModifier", 0),
    ];

    /// <exception cref="FormatException">The files contradict each other; the message has a line for each fault.</exception>
    private void Check(string folder, AssetDatabase? assets)
    {
        string[] faults =
        [
            .. In("start.json", StartFaults(folder)), .. In("title.json", TitleFaults(folder)), .. In("goods.json", GoodsFaults(assets)),
            .. In("stores.json", StoreFaults()), .. In("chests.json", ChestFaults()), .. In("season.json", SeasonFaults(assets)),
            .. In("missions.json", MissionFaults()), .. In("news.json", NewsFaults(folder)), .. In("match-rewards.json", MatchRewardFaults()),
        ];
        if (faults.Length > 0)
            throw new FormatException(string.Join('\n', faults));

        IEnumerable<string> In(string file, IEnumerable<string> problems) => problems.Select(problem => $"{Path.Combine(folder, file)}: {problem}");
    }

    private IEnumerable<string> StartFaults(string folder)
    {
        foreach (var item in Start.Items.Where(item => FindGood(item) is null))
            yield return $"Items: new players get '{item}', which is no item of goods.json.";
        if (!Start.Items.Exists(item => HeroOf(item) is not null))
            yield return "Items: new players need a skin, or they can't play.";
        foreach (var (code, balance) in Start.Currencies)
        {
            foreach (var fault in RewardFaults("Currencies", RewardType.Currency, code))
                yield return fault;
            if (balance < 0)
                yield return $"Currencies.{code}: it can't lie below 0.";
        }
        foreach (var (key, type) in Account.KeptRecords)
            if (Start.Data.TryGetValue(key, out var text))
                Read(Path.Combine(folder, "start.json"), text, type, $"Data.{key}");
    }

    private IEnumerable<string> TitleFaults(string folder)
    {
        if (Tiers.Count == 0)
            yield return "TierTable: without tiers nobody could be in one.";
        foreach (var (index, tier) in Tiers.Index())
        {
            if (tier.Tier != index + 1)
                yield return $"TierTable[{index}].Tier: tiers count up from 1, so this one is {index + 1}.";
            if (tier.Demote >= tier.Promote)
                yield return $"TierTable[{index}].Demote: it has to lie below Promote.";
            if (index > 0 && Tiers[index - 1].Promote is var entry && (tier.Demote >= entry || tier.Promote <= entry))
                yield return $"TierTable[{index}]: players enter at {entry}, so Demote has to lie below that and Promote above.";
            if (tier.LossShare is < 0 or > 1)
                yield return $"TierTable[{index}].LossShare: a share lies between 0 and 1.";
            foreach (var fault in RewardFaults($"TierTable[{index}].Reward", tier.Reward))
                yield return fault;
        }
        foreach (var fault in BalancingFaults(folder))
            yield return fault;
        foreach (var (key, least) in Numbers)
            if (TitleData.TryGetValue(key, out var text) && !(int.TryParse(text, CultureInfo.InvariantCulture, out var number) && number >= least))
                yield return $"{key}: a whole number from {least} belongs here, not '{text}'.";
        foreach (var terms in (string[])["EULA", "Privacy"])
        {
            if (!TitleData.TryGetValue($"{terms}_Date", out var day))
                continue;
            Read(Path.Combine(folder, "title.json"), Json.Write(day), typeof(DateTime), $"{terms}_Date");
            if (TitleData.GetValueOrDefault($"{terms}_Url", "") == "")
                yield return $"{terms}_Date: nobody is asked without a page to read, which {terms}_Url names.";
        }
        if (TitleData.TryGetValue("BotNames", out var names))
            ReadTitleValue<List<string>>(folder, "BotNames", names);
        if (!TitleData.TryGetValue("AvailableStores", out var stores))
            yield break;
        foreach (var store in ReadTitleValue<List<string>>(folder, "AvailableStores", stores).Where(store => !_stores.ContainsKey(store)))
            yield return $"AvailableStores: '{store}' is no store of stores.json.";
    }

    /// <summary>A modifier with a mistake doesn't stop a match and is only logged, so it has to be found here.</summary>
    private IEnumerable<string> BalancingFaults(string folder)
    {
        if (!TitleData.TryGetValue("StatModifiers", out var balancing))
            yield break;
        foreach (var (index, entry) in ReadTitleValue<SerializableStatModifiers>(folder, "StatModifiers", balancing).modifiers.Index())
        {
            var place = $"StatModifiers.modifiers[{index}]";
            if (StatModifierFactory.Create(entry.Modifier) is not { } modifier)
                yield return $"{place}.Modifier: there is no modifier '{entry.Modifier}'.";
            else if (!string.IsNullOrWhiteSpace(entry.Data))
                Read(Path.Combine(folder, "title.json"), entry.Data, modifier.GetType(), $"{place}.Data");
        }
    }

    private IEnumerable<string> GoodsFaults(AssetDatabase? assets)
    {
        foreach (var item in _goods.Values)
        {
            if (!ItemClasses.Contains(item.ItemClass))
                yield return $"{item.ItemId}.ItemClass: there is no class '{item.ItemClass}'; there are {string.Join(", ", ItemClasses)}.";
            if (item.DisplayName == "")
                yield return $"{item.ItemId}.DisplayName: players need a name for it.";
            if (assets is not null && (item.ItemClass, assets.FindOrNull(item.ItemId)) is ("Skin", not HeroData) or ("Killstreak", not KillstreakData))
                yield return $"{item.ItemId}.ItemId: no {item.ItemClass.ToLowerInvariant()} below match has that name.";
            foreach (var inner in item.Bundle?.BundledItems ?? [])
            {
                foreach (var fault in RewardFaults($"{item.ItemId}.Bundle.BundledItems", RewardType.Item, inner))
                    yield return fault;
                // Two bundles that contained each other could be granted without end.
                if (FindGood(inner) is { Bundle.BundledItems.Count: > 0 })
                    yield return $"{item.ItemId}.Bundle.BundledItems: '{inner}' is a bundle itself; name what it holds.";
            }
            foreach (var fault in (item.Bundle?.BundledVirtualCurrencies.Keys ?? Enumerable.Empty<string>())
                .SelectMany(code => RewardFaults($"{item.ItemId}.Bundle.BundledVirtualCurrencies", RewardType.Currency, code)))
                yield return fault;
        }
    }

    private IEnumerable<string> StoreFaults()
    {
        foreach (var (store, offers) in _stores)
            foreach (var (index, offer) in offers.Index())
            {
                if (offers.FindIndex(other => other.ItemId == offer.ItemId) != index)
                    yield return $"store '{store}' sells '{offer.ItemId}' twice.";
                if (FindGood(offer.ItemId) is null)
                    yield return $"store '{store}' sells '{offer.ItemId}', which is no item of goods.json.";
                if (offer.VirtualCurrencyPrices.Count != 1 || offer.VirtualCurrencyPrices.Keys.Single() is not ("GE" or "GO"))
                    yield return $"'{offer.ItemId}' in store '{store}' needs one price, in GE or GO.";
            }
    }

    private IEnumerable<string> ChestFaults() =>
    [
        .. Chests.Where(name => !RewardTable(name).Rows.Exists(row => row.OneOf.Exists(IsCurrency)))
            .Select(name => $"{name}: without a currency in one of its rows, this chest would be empty for whoever owns the rest."),
        .. from table in _tables
           from row in table.Value.Rows.Index()
           from choice in row.Item.OneOf
           from fault in ChoiceFaults($"{table.Key}.Rows[{row.Index}]", choice)
           select fault,
    ];

    /// <summary>A pack turns into its currency at once, so nobody ever owns it.</summary>
    private bool IsCurrency(RewardChoice choice) => choice.Type == RewardType.Currency || FindGood(choice.Id)?.Bundle is { BundledItems.Count: 0 };

    private IEnumerable<string> ChoiceFaults(string field, RewardChoice choice) =>
    [
        .. RewardFaults(field, choice.Type, choice.Id, choice.Value),
        .. choice.Weight < 1 ? [$"{field}: '{choice.Id}' is never drawn with a Weight of {choice.Weight}."] : Enumerable.Empty<string>(),
        .. choice.Most != 0 && choice.Most < choice.Value ? [$"{field}: Most of '{choice.Id}' has to lie above its Value."] : Enumerable.Empty<string>(),
    ];

    private IEnumerable<string> SeasonFaults(AssetDatabase? assets)
    {
        // Without these, players could buy the season's pass and would get nothing for it.
        var season = Number("SeasonId", 1);
        if (!Challenges.Exists(challenge => challenge.Season == season) || !PassRewards.Exists(reward => reward.Season == season))
            yield return $"SeasonId in title.json is {season}, and that season has no challenges or no rewards here.";
        foreach (var (index, challenge) in Challenges.Index())
        {
            var place = $"Challenges[{index}]";
            var (deed, detail) = challenge.Key.Split(':') is [var name, var about] ? (name, about) : (challenge.Key, null);
            if (!Deed.Names.Contains(deed))
                yield return $"{place}.Key: no match moves the challenge '{challenge.Key}'; there are {string.Join(", ", Deed.Names)}.";
            else if (detail is not null && Deed.DetailsOf(deed) is { } details && !details.Contains(detail))
                yield return $"{place}.Key: '{deed}' has no detail '{detail}'; there are {string.Join(", ", details)}.";
            else if (detail is not null && assets is not null && (deed, assets.FindOrNull(detail)) is
                ("characterUsed" or "playerKilled" or "playerAssist", not HeroData) or ("abilityUsed", not AbilityData))
                yield return $"{place}.Key: no match knows '{detail}', so nobody could complete it.";
            if (challenge.RewardType != "Stars" && !Currencies.Contains(challenge.RewardType))
                yield return $"{place}.RewardType: '{challenge.RewardType}' is neither Stars nor a currency.";
            if (!Tracks.Contains(challenge.Type))
                yield return $"{place}.Type: '{challenge.Type}' is neither {string.Join(" nor ", Tracks)}.";
            if (challenge.KeyMax < 1 || challenge.RewardAmount < 1 || challenge.Week < 1)
                yield return $"{place}: KeyMax, RewardAmount and Week have to be above 0.";
            if (Challenges.FindIndex(challenge.Equals) is var first && first != index)
                yield return $"{place}.Key: Challenges[{first}] counts '{challenge.Key}' in the same week and track, and only one of the two would pay.";
        }
        var top = Number("BattlePassMaxTiers", 30);
        foreach (var (index, reward) in PassRewards.Index())
        {
            var place = $"PassRewards[{index}]";
            if (reward.RewardType is not ("Currency" or "Item"))
                yield return $"{place}.RewardType: '{reward.RewardType}' is neither Currency nor Item.";
            else
                foreach (var fault in RewardFaults(place, reward.RewardType == "Item" ? RewardType.Item : RewardType.Currency, reward.ItemID, reward.Quantity))
                    yield return fault;
            if (!Tracks.Contains(reward.Type))
                yield return $"{place}.Type: '{reward.Type}' is neither {string.Join(" nor ", Tracks)}.";
            if (reward.PassLevel < 1 || reward.PassLevel > top)
                yield return $"{place}.PassLevel: the pass has the levels 1 to {top}, as BattlePassMaxTiers in title.json says.";
            if (PassRewards.FindIndex(other => SlotOf(other) == SlotOf(reward)) is var first && first != index)
                yield return $"{place}: a level has one reward on each track, and PassRewards[{first}] is there already.";
        }

        static (int, int, string) SlotOf(PassReward reward) => (reward.Season, reward.PassLevel, reward.Type);
    }

    /// <summary>Checks that a promoted item is on sale. Only the client understands the rest of the text.</summary>
    private IEnumerable<string> NewsFaults(string folder)
    {
        foreach (var (index, news) in News.Index())
        {
            var body = (Dictionary<string, JsonElement>)Read(
                Path.Combine(folder, "news.json"), news.Body, typeof(Dictionary<string, JsonElement>), $"[{index}].Body");
            var (store, item) = ($"{body.GetValueOrDefault("StoreId")}", $"{body.GetValueOrDefault("ItemId")}");
            if (News.FindIndex(other => other.NewsId == news.NewsId) != index)
                yield return $"[{index}].NewsId: '{news.NewsId}' stands there twice.";
            if (item != "" && !Store(store).Exists(offer => offer.ItemId == item))
                yield return $"[{index}].Body.ItemId: store '{store}' doesn't sell '{item}'.";
        }
    }

    private IEnumerable<string> MissionFaults() => _missions.Values.SelectMany(mission => (IEnumerable<string>)
    [
        .. RewardFaults($"{mission.Guid}.Rewards", mission.Rewards),
        .. RewardFaults($"{mission.Guid}.StepRewards", mission.StepRewards.Values),
        .. mission.NeededTier is { } tier && (tier < 0 || tier >= Tiers.Count)
            ? [$"{mission.Guid}.NeededTier: nobody could open it: title.json has {Tiers.Count} tiers, so {Tiers.Count - 1} above the first is the most."]
            : Enumerable.Empty<string>(),
    ]);

    private IEnumerable<string> MatchRewardFaults()
    {
        (string Field, double Value)[] amounts =
            [
                (nameof(MatchRewards.GoldAMinute), MatchRewards.GoldAMinute), (nameof(MatchRewards.GoldADeed), MatchRewards.GoldADeed),
                (nameof(MatchRewards.DeedsAMinute), MatchRewards.DeedsAMinute), (nameof(MatchRewards.LongestMatch), MatchRewards.LongestMatch),
                (nameof(MatchRewards.Tokens), MatchRewards.Tokens),
            ];
        foreach (var (field, value) in amounts)
            if (value < 0)
                yield return $"{field}: it can't lie below 0.";
        if (MatchRewards.LosersShare is < 0 or > 1)
            yield return "LosersShare: a share lies between 0 and 1.";
    }

    private IEnumerable<string> RewardFaults(string field, IEnumerable<ChestReward> rewards) =>
        rewards.SelectMany(reward => RewardFaults(field, reward.Type, reward.Id, reward.Value));

    private IEnumerable<string> RewardFaults(string field, RewardType type, string id, int amount = 1)
    {
        if (!Enum.IsDefined(type))
            yield return $"{field}: the Type of '{id}' is 0 for a currency or 1 for an item.";
        else if (type == RewardType.Item && FindGood(id) is null)
            yield return $"{field}: '{id}' is no item of goods.json.";
        else if (type == RewardType.Currency && !Currencies.Contains(id))
            yield return $"{field}: '{id}' is no currency; there are {string.Join(", ", Currencies)}.";
        else if (type == RewardType.Currency && amount < 1)
            yield return $"{field}: {amount} {id} is nothing to get.";
    }
}
