namespace Thornmaw.Services;

/// <summary>
/// Count a match that has ended. A report is believed only for a match that the server itself saw the player in, once,
/// and only as far as its length allows.
/// </summary>
internal sealed class MatchScripts(ScriptWorld world)
{
    private const int KeptMatches = 30;
    private const double ShortestMatch = 60;

    private readonly Dictionary<string, (MatchExchange Match, string Room, string[] Players)> _lastMatch = [];

    public void AddTo(Dictionary<string, Func<ScriptCall, object?>> functions)
    {
        world.Core.Relay.MatchStarting += (room, match) =>
        {
            string[] players = [.. room.Members.Where(member => match.Actors.Contains(member.Actor)).Select(member => member.Account)];
            foreach (var player in players)
                _lastMatch[player] = (match, room.Name, players);
        };
        functions["ParseEndGameStatsAndRewardSingle"] = Reward;
        functions["PostGameUpdatePlayerRank"] = Rate;
        functions["AddUserMatchHistory"] = Remember;
    }

    private object? Reward(ScriptCall call)
    {
        var self = call.Self;
        var match = PlayedMatch(self);
        if (self.LastMatch is { } last && last.Room == match.Id)
        {
            // The same report again asks for the second share that a watched video brings.
            if (last.WasDoubled)
                throw new ScriptException("This match has been rewarded.");
            last.WasDoubled = true;
            world.Treasury.Grant(self, last.Rewards);
            return new { last.Rewards };
        }
        var report = call.Parameter<MatchReport>();
        var rules = world.Content.MatchRewards;
        var minutes = Math.Min(match.Seconds / 60, rules.LongestMatch);
        var seat = report.SeatOf(self.Id) ?? new SeatReport();
        var deeds = Math.Clamp(seat.Kills + seat.Assists / 2 + seat.Objectives * 2, 0, minutes * rules.DeedsAMinute);
        var share = report.ScoreOf(self.Id) switch { 1 => 1.0, 0 => rules.LosersShare, _ => (1 + rules.LosersShare) / 2 };
        var rewards = new List<ChestReward>
        {
            new() { Id = "GO", Value = (int)((minutes * rules.GoldAMinute + deeds * rules.GoldADeed) * share) },
            new() { Id = "BT", Value = (int)Math.Ceiling(rules.Tokens * share) },
        };
        rewards.RemoveAll(reward => reward.Value <= 0);
        self.LastMatch = new RewardedMatch { Room = match.Id, Rewards = rewards };
        self.SetData("XP", self.DataOr("XP", 0) + (int)(minutes * 10 * share));
        world.Treasury.Grant(self, rewards);
        return new { Rewards = rewards };
    }

    private object? Rate(ScriptCall call)
    {
        var self = call.Self;
        var match = PlayedMatch(self);
        if (!self.Granted.Add($"rated {match.Id}"))
            throw new ScriptException("This match has been rated.");
        self.Granted.RemoveWhere(grant => grant.StartsWith("rated ", StringComparison.Ordinal) && grant != $"rated {match.Id}");
        var report = call.Parameter<MatchReport>();
        var old = self["ELO"];
        var others = match.Players.Where(player => player != self.Id).Select(world.Book.Find).OfType<Account>().Select(player => player["ELO"]).ToList();
        var rating = Rating.After(old, others.Count == 0 ? old : (int)others.Average(), report.ScoreOf(self.Id));
        self["ELO"] = rating;
        self["MaxELO"] = Math.Max(self["MaxELO"], rating);
        var tiers = world.Content.Tiers;
        var tier = Math.Clamp(self["Tier"], 1, tiers.Count);
        if (rating >= tiers[tier - 1].Promote && tier < tiers.Count)
            tier++;
        else if (rating < tiers[tier - 1].Demote && tier > 1)
            tier--;
        self["Tier"] = tier;
        self["MaxTier"] = Math.Max(self["MaxTier"], tier);
        return new { OldRank = old, NewRank = rating, MaxELO = self["MaxELO"], Tier = tier, MaxTier = self["MaxTier"] };
    }

    private object? Remember(ScriptCall call)
    {
        var self = call.Self;
        var match = PlayedMatch(self);
        var report = call.Parameter<MatchReport>();
        var history = self.DataOr("MatchHistory", new MatchHistory());
        if (!self.Granted.Add($"remembered {match.Id}"))
            throw new ScriptException("This match stands in the history already.");
        history.History.Add(new MatchEntry
        {
            matchID = match.Room,
            skinID = report.SkinId ?? "",
            TimeStamp = Math.Floor(world.NowMilliseconds / 1000),
            Winner = report.Winner,
            tier = report.Tier,
            RedStats = [.. report.RedStats.Take(3).Select(Round)],
            BlueStats = [.. report.BlueStats.Take(3).Select(Round)],
        });
        if (history.History.Count > KeptMatches)
            history.History.RemoveAt(0);
        self.SetData("MatchHistory", history);

        if (report.SkinId is not { } skin || !self.Owns(skin))
            return null;
        var totals = self.DataOr("Stats", new Dictionary<string, HeroTotals>());
        if (!totals.TryGetValue(skin, out var hero))
            totals[skin] = hero = new HeroTotals();
        var seat = report.SeatOf(self.Id) ?? new SeatReport();
        var score = report.ScoreOf(self.Id);
        hero.Kills += Whole(seat.Kills);
        hero.Deaths += Whole(seat.Deaths);
        hero.Assists += Whole(seat.Assists);
        hero.Won += score == 1 ? 1 : 0;
        hero.Lost += score == 0 ? 1 : 0;
        hero.Played++;
        self.SetData("Stats", totals);
        return null;
    }

    private PlayedMatch PlayedMatch(Account self) =>
        _lastMatch.TryGetValue(self.Id, out var last) && last.Match.Seconds >= ShortestMatch
            ? new(last.Match.Id, last.Room, last.Match.Seconds, last.Players)
            : throw new ScriptException("The server knows of no match that you have just played.");

    private static SeatReport Round(SeatReport seat) => new()
    {
        BackendId = seat.BackendId,
        Assists = Whole(seat.Assists),
        Skin = seat.Skin,
        Damage = Whole(seat.Damage),
        DamageTaken = Whole(seat.DamageTaken),
        Deaths = Whole(seat.Deaths),
        Kills = Whole(seat.Kills),
        Objectives = Whole(seat.Objectives),
        DisplayName = seat.DisplayName,
        Level = seat.Level,
        ELO = seat.ELO,
    };

    private static int Whole(double value) => (int)Math.Round(Math.Clamp(double.IsNaN(value) ? 0 : value, 0, 10_000_000));

    private sealed class MatchHistory
    {
        public List<MatchEntry> History { get; set; } = [];
    }

    private sealed class MatchEntry
    {
        public string matchID { get; set; } = "";
        public string skinID { get; set; } = "";
        public double TimeStamp { get; set; }
        public int Winner { get; set; }
        public int tier { get; set; }
        public List<SeatReport> RedStats { get; set; } = [];
        public List<SeatReport> BlueStats { get; set; } = [];
    }
}

/// <summary>A match that went over this server's relay, as long as it has lasted.</summary>
internal sealed record PlayedMatch(string Id, string Room, double Seconds, IReadOnlyList<string> Players);
