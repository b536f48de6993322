namespace Thornmaw.Services;

/// <summary>Complete an account when its player signs in: nothing that is there already is touched.</summary>
internal sealed class SignInScripts(ScriptWorld world)
{
    public void AddTo(Dictionary<string, Func<ScriptCall, object?>> functions)
    {
        functions["OnLogin_InitPlayerStatistics"] = InitStatistics;
        functions["OnLogin_InitPlayerData"] = InitData;
        functions["OnLogin_InitPlayerInventory"] = InitInventory;
    }

    private object? InitStatistics(ScriptCall call)
    {
        var start = world.Content.Start;
        call.Self.Statistics.TryAdd("ELO", start.Rating);
        call.Self.Statistics.TryAdd("MaxELO", start.Rating);
        call.Self.Statistics.TryAdd("Tier", 1);
        call.Self.Statistics.TryAdd("MaxTier", 1);
        return null;
    }

    private object? InitData(ScriptCall call)
    {
        var self = call.Self;
        foreach (var (key, value) in world.Content.Start.Data)
            if (!self.Data.ContainsKey(key))
                self.SetData(key, value);
        foreach (var key in (string[])["DailyChestTime", "WatchAdLastTimestamp"])
        {
            // A new player can open the first chest at once. A time in the future, from a clock that was wrong, is set to now,
            // or the next chest might take years.
            if (!self.Data.ContainsKey(key))
                self.SetData(key, 0d);
            else if (self.DataOr(key, 0d) > world.NowMilliseconds)
                self.SetData(key, world.NowMilliseconds);
        }
        if (self.DataOr("WeekId", 0) != world.Calendar.Week)
            self.SetData("WeekId", world.Calendar.Week);
        new LevelChests(self).Count();
        // If the last match's report was interrupted, rewards for its video may still be unpaid.
        if (self.LastMatch is not null)
            world.Treasury.PayLastMatch(self);
        var season = new SeasonProgress(world, self);
        season.AddMissingChallenges();
        season.GrantDue();
        return null;
    }

    private object? InitInventory(ScriptCall call)
    {
        var isNew = call.Self.Granted.Add("start");
        foreach (var currency in ServerContent.Currencies)
        {
            var amount = world.Content.Start.Currencies.GetValueOrDefault(currency);
            // The season may already have paid a new account something, so the starting amount is added to that.
            if (!call.Self.Currencies.TryAdd(currency, amount) && isNew)
                call.Self.Currencies[currency] += amount;
        }
        // An account whose last skin was withdrawn by the host gets the starting skins again, or its player couldn't play.
        var needsSkin = !call.Self.Inventory.Exists(item => IsSkin(item.ItemId));
        foreach (var item in world.Content.Start.Items.Where(item => isNew || needsSkin && IsSkin(item)))
            world.Treasury.GrantItem(call.Self, item);
        return null;
    }

    private bool IsSkin(string itemId) => world.Content.HeroOf(itemId) is not null;
}
