using System.Text.Json;

namespace Thornmaw.Services;

public sealed partial class ServerContent
{
    internal static readonly string[] Currencies = ["GE", "GO", "BT", "KE"];
    private static readonly string[] Tracks = ["standard", "battle"];
    private static readonly string[] Chests = ["DailyChestRewardTable", "WatchAdsRewardTable", "BattleChestRewardTable"];

    /// <exception cref="FormatException">The files contradict each other; the message has a line for each fault.</exception>
    private void Check(string folder)
    {
        string[] faults =
        [
            .. In("start.json", StartFaults()), .. In("title.json", TitleFaults(folder)), .. In("goods.json", GoodsFaults()),
            .. In("stores.json", StoreFaults()), .. In("chests.json", ChestFaults()), .. In("season.json", SeasonFaults()),
            .. In("missions.json", MissionFaults()), .. In("news.json", NewsFaults()),
        ];
        if (faults.Length > 0)
            throw new FormatException(string.Join('\n', faults));

        IEnumerable<string> In(string file, IEnumerable<string> problems) => problems.Select(problem => $"{Path.Combine(folder, file)}: {problem}");
    }

    private IEnumerable<string> StartFaults() =>
    [
        .. Start.Items.Where(item => FindGood(item) is null).Select(item => $"Items: new players get '{item}', which is no item of goods.json."),
        .. Start.Items.Exists(item => HeroOf(item) is not null) ? Enumerable.Empty<string>() : ["Items: new players need a skin, or they can't play."],
        .. Start.Currencies.Keys.SelectMany(code => RewardFaults("Currencies", RewardType.Currency, code)),
        .. Start.Currencies.Where(balance => balance.Value < 0).Select(balance => $"Currencies.{balance.Key}: it can't lie below 0."),
    ];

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
            foreach (var fault in RewardFaults($"TierTable[{index}].Reward", tier.Reward))
                yield return fault;
        }
        foreach (var fault in BalancingFaults(folder))
            yield return fault;
        foreach (var terms in (string[])["EULA", "Privacy"])
            if (TitleData.ContainsKey($"{terms}_Date") && TitleData.GetValueOrDefault($"{terms}_Url", "") == "")
                yield return $"{terms}_Date: nobody is asked without a page to read, which {terms}_Url names.";
        if (!TitleData.TryGetValue("AvailableStores", out var stores))
            yield break;
        foreach (var store in ReadTitleValue<List<string>>(folder, "AvailableStores", stores).Where(store => !_stores.ContainsKey(store)))
            yield return $"AvailableStores: '{store}' is no store of stores.json.";
    }

    /// <summary>Whoever plays a match takes no offence at a modifier that it can't read, and balances without.</summary>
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

    private IEnumerable<string> GoodsFaults() => _goods.Values.Where(item => item.Bundle is not null).SelectMany(item => (IEnumerable<string>)
    [
        .. item.Bundle!.BundledItems.SelectMany(inner => RewardFaults($"{item.ItemId}.Bundle.BundledItems", RewardType.Item, inner)),
        .. item.Bundle.BundledVirtualCurrencies.Keys
            .SelectMany(code => RewardFaults($"{item.ItemId}.Bundle.BundledVirtualCurrencies", RewardType.Currency, code)),
    ]);

    private IEnumerable<string> StoreFaults()
    {
        foreach (var (store, offers) in _stores)
            foreach (var offer in offers)
            {
                if (FindGood(offer.ItemId) is null)
                    yield return $"store '{store}' sells '{offer.ItemId}', which is no item of goods.json.";
                if (offer.VirtualCurrencyPrices.Count != 1 || offer.VirtualCurrencyPrices.Keys.Single() is not ("GE" or "GO"))
                    yield return $"'{offer.ItemId}' in store '{store}' needs one price, in GE or GO.";
            }
    }

    private IEnumerable<string> ChestFaults() =>
    [
        .. Chests.Where(name => RewardTable(name).Rows.Count == 0).Select(name => $"{name}: without rows this chest would be empty."),
        .. from table in _tables
           from row in table.Value.Rows.Index()
           from choice in row.Item.OneOf
           from fault in RewardFaults($"{table.Key}.Rows[{row.Index}]", choice.Type, choice.Id)
           select fault,
    ];

    private IEnumerable<string> SeasonFaults()
    {
        // Its pass would be sold, and give nothing.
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
                foreach (var fault in RewardFaults(place, reward.RewardType == "Item" ? RewardType.Item : RewardType.Currency, reward.ItemID))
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

    /// <summary>What a promotion praises is on sale. The rest of its text only the game understands.</summary>
    private IEnumerable<string> NewsFaults()
    {
        foreach (var (index, news) in News.Index())
        {
            if (News.FindIndex(other => other.NewsId == news.NewsId) != index)
                yield return $"[{index}].NewsId: '{news.NewsId}' stands there twice.";
            if (PromotedBy(news) is var (store, item) && item != "" && !Store(store).Exists(offer => offer.ItemId == item))
                yield return $"[{index}].Body.ItemId: store '{store}' doesn't sell '{item}'.";
        }
    }

    private static (string Store, string Item)? PromotedBy(TitleNewsItem news)
    {
        try
        {
            var body = Json.Read<Dictionary<string, JsonElement>>(news.Body) ?? [];
            return ($"{body.GetValueOrDefault("StoreId")}", $"{body.GetValueOrDefault("ItemId")}");
        }
        catch (FormatException)
        {
            return null;
        }
    }

    private IEnumerable<string> MissionFaults() => _missions.Values.SelectMany(mission =>
        RewardFaults($"{mission.Guid}.Rewards", mission.Rewards).Concat(RewardFaults($"{mission.Guid}.StepRewards", mission.StepRewards.Values)));

    private IEnumerable<string> RewardFaults(string field, IEnumerable<ChestReward> rewards) =>
        rewards.SelectMany(reward => RewardFaults(field, reward.Type, reward.Id));

    private IEnumerable<string> RewardFaults(string field, RewardType type, string id)
    {
        if (type == RewardType.Item && FindGood(id) is null)
            yield return $"{field}: '{id}' is no item of goods.json.";
        else if (type != RewardType.Item && !Currencies.Contains(id))
            yield return $"{field}: '{id}' is no currency; there are {string.Join(", ", Currencies)}.";
    }
}
