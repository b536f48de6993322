namespace Thornmaw.Services;

/// <summary>Open chests: by waiting, by tokens, by rising a level, by finishing a mission; and sell small things for currency.</summary>
internal sealed class ChestScripts(ScriptWorld world)
{
    public void AddTo(Dictionary<string, Func<ScriptCall, object?>> functions)
    {
        functions["RequestBattleChest"] = OpenBattleChest;
        functions["RequestMissionChest"] = OpenMissionChest;
        functions["RequestDailyChest"] = OpenDailyChest;
        functions["RequestWatchAdReward"] = RewardWatching;
        functions["GrantTutorialReward"] = RewardTutorial;
        functions["SpendCurrency"] = Spend;
    }

    private object? OpenBattleChest(ScriptCall call)
    {
        var level = call.Self.Level;
        if (call.Parameter<BattleChestRequest>().autoReward)
            level = new LevelChests(call.Self).TakeNext() ?? throw new ScriptException("This level's chest has been opened.");
        else if (!Treasury.TrySpend(call.Self, "BT", world.Content.Number("BattleChestUnlockCount", 10)))
            throw new ScriptException("There are not enough battle tokens.");
        return new BattleChesetRewardResponse { Level = level, Reward = Draw(call, "BattleChestRewardTable") };
    }

    private object? OpenMissionChest(ScriptCall call)
    {
        var guid = call.Parameter<MissionChestRequest>().GUID;
        var mission = world.Content.FindMission(guid) ?? throw new ScriptException("There is no such mission.");
        if (!IsAchieved(call.Self, mission))
            throw new ScriptException("The mission is not finished.");
        if (!call.Self.Granted.Add($"mission {guid}"))
            throw new ScriptException(ServerMission.AlreadyRewarded);
        return new BattleChesetRewardResponse { Level = call.Self.Level, Reward = world.Treasury.Grant(call.Self, mission.Rewards) };
    }

    private object? OpenDailyChest(ScriptCall call)
    {
        var delay = call.Self.DataOr("DailyChestDelay", 86_400);
        var (time, waited) = Wait(call.Self, "DailyChestTime", delay);
        return new DailyChesetRewardResponse
        {
            DailyChestReward = new() { Time = delay, Reward = Draw(call, "DailyChestRewardTable") },
            DiffTime = waited,
            PlayerLevel = call.Self.Level,
            DailyChestDelay = delay,
            DailyChestTime = time,
        };
    }

    private object? RewardWatching(ScriptCall call)
    {
        var delay = call.Self.DataOr("WatchAdDelay", 1_800);
        var (time, waited) = Wait(call.Self, "WatchAdLastTimestamp", delay);
        return new WatchAdsResponse
        {
            WatchAdReward = new() { Time = delay, Reward = Draw(call, "WatchAdsRewardTable") },
            DiffTime = waited,
            PlayerLevel = call.Self.Level,
            WatchAdDelay = delay,
            WatchAdLastTimestamp = (long)time,
        };
    }

    // What a step gives stands in the mission; the request only says which step it was.
    private object? RewardTutorial(ScriptCall call)
    {
        var guid = call.Parameter<TutorialRewardRequest>().Guid;
        var reward = world.Content.FindTutorialReward(guid) ?? throw new ScriptException("This step gives nothing.");
        if (!call.Self.Granted.Add($"tutorial {guid}"))
            throw new ScriptException("This step has been rewarded.");
        return world.Treasury.Grant(call.Self, reward);
    }

    private static object? Spend(ScriptCall call)
    {
        var request = call.Parameter<SpendCurrencyRequest>();
        if (request.VirtualCurrency is not ("GE" or "GO") || request.Amount <= 0)
            throw new ScriptException("Only an amount of gems or gold can be spent.");
        if (!Treasury.TrySpend(call.Self, request.VirtualCurrency, request.Amount))
            throw new ScriptException("Insufficient funds");
        return new { Balance = call.Self.Currencies[request.VirtualCurrency] };
    }

    private (double Now, float Waited) Wait(Account self, string key, int delay)
    {
        var now = world.NowMilliseconds;
        var waited = (now - Math.Min(now, self.DataOr(key, 0d))) / 1000;
        if (waited < delay)
        {
            var minutes = (int)Math.Ceiling((delay - waited) / 60);
            throw new ScriptException($"Come back in {(minutes < 60 ? "" : $"{minutes / 60} h ")}{minutes % 60} min.");
        }
        self.SetData(key, now);
        return (now, (float)waited);
    }

    private List<ChestReward> Draw(ScriptCall call, string table) =>
        world.Treasury.Grant(call.Self, world.Content.RewardTable(table).Draw(call.Self.Level, call.Self.Owns));

    private bool IsAchieved(Account self, ServerMission mission) =>
        mission.NeededTier is { } tier ? self["MaxTier"] - 1 >= tier
        : mission.EpisodesNeeded == 0 || self.DataOr("MissionsProgress", new Dictionary<string, MissionProgress>())
            .GetValueOrDefault(mission.Guid)?.EpisodesCompleted >= mission.EpisodesNeeded;
}
