using System.Globalization;

namespace Thornmaw.Services;

/// <summary>
/// A player's way through the season. Deeds raise the challenges that count them; a finished challenge pays stars, ten
/// stars make a level of the pass, and each level gives its rewards.
/// </summary>
internal sealed class SeasonProgress
{
    private const string PassItem = "battle_pass";

    private readonly ScriptWorld _world;
    private readonly Account _self;
    private readonly List<ChallengeProgress> _challenges;
    private readonly HashSet<int> _changed = [];

    public SeasonProgress(ScriptWorld world, Account self)
    {
        (_world, _self) = (world, self);
        _challenges = world.Database.Find("Players", self.Id, "Season", Season, "Challenges") is { } node
            ? Json.Read<List<ChallengeProgress>>(node.ToJson()) ?? []
            : [];
    }

    private string Season => _world.Season.ToString(CultureInfo.InvariantCulture);

    private bool HasPass => _self.Owns(PassItem);

    /// <summary>Adds an entry for every challenge at once, because clients see progress only when an entry changes.</summary>
    public void AddMissingChallenges()
    {
        LeaveEarlierSeason();
        foreach (var challenge in _world.Content.Challenges.Where(challenge => challenge.Season == _world.Season))
        {
            if (_challenges.Exists(entry => entry.IsOf(challenge)))
                continue;
            _changed.Add(_challenges.Count);
            _challenges.Add(new ChallengeProgress
            {
                Key = challenge.Key,
                Season = challenge.Season,
                SingleMatch = challenge.SingleMatch,
                Type = challenge.Type,
                Week = challenge.Week,
            });
        }
        if (_changed.Count > 0)
            Save();
    }

    public void Count(IReadOnlyList<Deed> deeds)
    {
        AddMissingChallenges();
        for (var i = 0; i < _challenges.Count; i++)
        {
            var entry = _challenges[i];
            if (entry.Success || entry.Week > _world.Calendar.Week || (entry.Type == "battle" && !HasPass))
                continue;
            var count = deeds.Count(deed => deed.CountsFor(entry.Key));
            if (count == 0 || _world.Content.Challenges.Find(entry.IsOf) is not { } challenge)
                continue;
            entry.Amount = Math.Min(entry.Amount + count, challenge.KeyMax);
            _changed.Add(i);
            if (entry.Amount < challenge.KeyMax)
                continue;
            entry.Success = entry.Granted = true;
            Pay(challenge);
        }
        Save();
    }

    public void ResetSingleMatch()
    {
        for (var i = 0; i < _challenges.Count; i++)
        {
            if (_challenges[i] is not { SingleMatch: true, Success: false, Amount: > 0 })
                continue;
            _challenges[i].Amount = 0;
            _changed.Add(i);
        }
    }

    /// <summary>Writes only what changed: each written entry shows up on the player's screen.</summary>
    public void Save()
    {
        foreach (var index in _changed.Order())
            _world.Database.Set(["Players", _self.Id, "Season", Season, "Challenges", index.ToString(CultureInfo.InvariantCulture)],
                DataNode.FromJson(Json.Write(_challenges[index])));
        _changed.Clear();
    }

    /// <summary>Gives all rewards due for the levels reached; a pass that is bought late also brings the earlier ones.</summary>
    public void GrantDue()
    {
        var level = _self.DataOr("PassLevel", 0);
        foreach (var reward in _world.Content.PassRewards)
        {
            if (reward.Season != _world.Season || reward.PassLevel > level || (reward.Type == "battle" && !HasPass))
                continue;
            if (_self.Granted.Add($"pass {reward.Season} {reward.Type} {reward.PassLevel} {reward.ItemID}"))
                Grant(reward);
        }
    }

    /// <summary>Resets level, stars and pass for a new season, or they would pay all of its rewards at once.</summary>
    private void LeaveEarlierSeason()
    {
        if (_world.Season == 1 || !_self.Granted.Add($"season {Season}"))
            return;
        _self.SetData("PassLevel", 0);
        _self.SetData("StarCount", 0);
        _self.Inventory.RemoveAll(item => item.ItemId == PassItem);
        for (var season = 1; season < _world.Season; season++)
        {
            string[] path = ["Players", _self.Id, "Season", season.ToString(CultureInfo.InvariantCulture)];
            foreach (var reward in _world.Database.Find([.. path, "Rewards"])?.Children.Values.ToArray() ?? [])
                ShowLater(reward);
            _world.Database.Set(path, null);
        }
    }

    /// <summary>Adds to what the player has yet to be shown; the client empties the list.</summary>
    private void ShowLater(DataNode? reward)
    {
        var count = _world.Database.Find("Players", _self.Id, "Season", Season, "Rewards")?.Children.Count ?? 0;
        _world.Database.Set(["Players", _self.Id, "Season", Season, "Rewards", count.ToString(CultureInfo.InvariantCulture)], reward);
    }

    private void Pay(Challenge challenge)
    {
        if (challenge.RewardType != "Stars")
        {
            _world.Treasury.Grant(_self, new ChestReward { Id = challenge.RewardType, Value = challenge.RewardAmount });
            return;
        }
        var stars = _self.DataOr("StarCount", 0) + challenge.RewardAmount;
        var level = _self.DataOr("PassLevel", 0);
        var top = _world.Content.Number("BattlePassMaxTiers", 30);
        while (stars >= PassReward.StarsPerLevel && level < top)
        {
            stars -= PassReward.StarsPerLevel;
            level++;
        }
        _self.SetData("StarCount", stars);
        _self.SetData("PassLevel", level);
        GrantDue();
    }

    private void Grant(PassReward reward)
    {
        var paid = _world.Treasury.Grant(_self, new ChestReward
        {
            Type = reward.RewardType == "Item" ? RewardType.Item : RewardType.Currency,
            Id = reward.ItemID,
            Value = reward.Quantity,
        });
        if (paid.InPlaceOf is not null)
            reward = reward with { RewardType = "Currency", ItemID = paid.Id, Quantity = paid.Value, InPlaceOf = paid.InPlaceOf };
        ShowLater(DataNode.FromJson(Json.Write(reward with { Granted = true })));
    }
}
