namespace Thornmaw.Services;

/// <summary>What one player may learn of others, and the choice of a tier.</summary>
internal sealed class ProfileScripts(ScriptWorld world)
{
    private const int MaxProfiles = 100;

    public void AddTo(Dictionary<string, Func<ScriptCall, object?>> functions)
    {
        functions["GetPlayerProfiles"] = GetProfiles;
        functions["FetchUserInfoRequest"] = FetchUserInfo;
        functions["UpdateIndividualRank"] = UpdateRank;
        functions["CheckIfAllowedPromo"] = CheckPromotion;
    }

    /// <summary>What this player may see by now and hasn't seen too often, the newest first.</summary>
    public static List<TitleNewsItem> NewsFor(Account reader, ServerContent content) =>
        [.. content.News.Where(item => IsFor(reader, item)).OrderByDescending(static item => item.Timestamp)];

    private static bool IsFor(Account reader, TitleNewsItem news) =>
        reader.MatchesPlayed >= news.MatchesNeeded && !(news.IsShownOnce && reader.Granted.Contains(KeyOf(news)));

    /// <summary>The mark by which the account remembers that its player has seen the promotion.</summary>
    private static string KeyOf(TitleNewsItem news) => $"promotion {news.NewsId}";

    private object? GetProfiles(ScriptCall call)
    {
        var request = call.Parameter<ProfilesRequest>();
        return request.BackendIds.Distinct().Take(MaxProfiles).Select(world.Book.FindProfile).OfType<PlayerProfile>()
            .Select(profile => profile.Limited(request.ProfileConstraints)).ToList();
    }

    private object? FetchUserInfo(ScriptCall call)
    {
        var id = call.Parameter<UserInfoRequest>().UserBackendId;
        var player = world.Book.Find(id) ?? throw new ScriptException("There is no such player.");
        return new FetchUserInfoResult
        {
            ELO = player["ELO"],
            Tier = player["Tier"],
            Level = player.Level,
            Mods = player.Mods,
            Stats = player.SkinTotals,
            HeroCount = player.Inventory.Select(item => world.Content.HeroOf(item.ItemId)).OfType<string>().Distinct().Count(),
            InfoResultPayload = world.PayloadOf(id, call.Self.Id, new InfoRequestParameters
            {
                GetUserAccountInfo = true,
                GetPlayerProfile = true,
                GetPlayerStatistics = true,
                GetUserData = true,
                GetUserInventory = true,
            }),
        };
    }

    // Players may choose any tier up to the highest that they have reached. Only matches change a rating.
    private object? UpdateRank(ScriptCall call)
    {
        var self = call.Self;
        self["Tier"] = Math.Clamp(call.Parameter<TierProgressData>().Tier, 1, Math.Max(self["MaxTier"], 1));
        return new TierProgressData { PlayerId = self.Id, ELO = self["ELO"], MaxELO = self["MaxELO"], Tier = self["Tier"], MaxTier = self["MaxTier"] };
    }

    private object? CheckPromotion(ScriptCall call)
    {
        var id = call.Parameter<PromotionRequest>().NewsId;
        var news = world.Content.News.Find(item => item.NewsId == id);
        var isAllowed = news is not null && IsFor(call.Self, news);
        if (isAllowed && news!.IsShownOnce)
            call.Self.Granted.Add(KeyOf(news));
        return new { success = isAllowed };
    }
}
