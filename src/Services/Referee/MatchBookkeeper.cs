using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>Writes what the referee has seen into the players' accounts: challenges, rating, history, and the rewards to collect.</summary>
internal sealed class MatchBookkeeper(ScriptWorld world)
{
    private const int KeptMatches = 30;

    /// <summary>How many older matches are kept because their replay was saved.</summary>
    private const int KeptReplays = 30;

    private const int DecidedTicks = 5 * MatchExchange.TicksPerSecond;

    public void Begin(Account account, string matchId)
    {
        account.LastMatch = new() { Id = matchId };
        var season = new SeasonProgress(world, account);
        season.ResetSingleMatch();
        season.Save();
        world.Book.Save(account);
    }

    /// <summary>Keeps the match in the player's history for longer, since its replay can only be opened from there.</summary>
    public static void KeepInHistory(Account account, string matchId)
    {
        var history = account.DataOr("MatchHistory", new SerilizableMatchHistory());
        if (history.History?.FindLast(match => match.matchID == matchId) is not { } row)
            return;
        row.HasReplay = true;
        account.SetData("MatchHistory", history);
    }

    public void Book(RefereedMatch match)
    {
        foreach (var human in match.Humans)
        {
            var deeds = match.Unbooked.FindAll(deed => deed.Seat == human.Seat);
            var hero = match.Outcome?.Heroes.FirstOrDefault(hero => hero.Seat == human.Seat);
            var hasStayed = hero is not null && !HasDeserted(match, human.Seat);
            var hasEarned = hasStayed && hero!.WasPlayed;
            if (hasEarned)
                deeds.Add(new(human.Seat, Deed.CharacterUsed, hero!.Skin));
            if (deeds.Count == 0 && hero is null)
                continue;
            world.Book.Change(human.Account, account =>
            {
                new SeasonProgress(world, account).Count(deeds);
                if (hero is not null)
                    Settle(account, match, hero, hasStayed, hasEarned);
            });
        }
    }

    /// <summary>Leaving for good in the last five seconds, when all is decided, doesn't count as deserting.</summary>
    private static bool HasDeserted(RefereedMatch match, int seat) => match.Exchange.TickOfGivingUp(seat) + DecidedTicks < match.Outcome!.Tick;

    /// <param name="hasEarned">Whether the player has stayed and played enough. Others can lose, but not win or be paid.</param>
    private void Settle(Account account, RefereedMatch match, HeroOutcome hero, bool hasStayed, bool hasEarned)
    {
        var (outcome, receipt) = (match.Outcome!, account.LastMatch?.Id == match.Id ? account.LastMatch : null);
        var score = outcome.ScoreOf(hero.Team);
        receipt?.WasMissed = !hasEarned;
        if (hasStayed || score == 0)
            AddToHistory(account, match, outcome, hero);
        if (!hasEarned && score > 0)
            return;
        var others = outcome.Heroes.Where(other => other.Team != hero.Team).ToList();
        var (own, opponents) = (RatingOf(match, hero.Seat), (int)others.Select(other => RatingOf(match, other.Seat)).DefaultIfEmpty().Average());
        // Bots are above a player because of a stronger friend, who does most of the winning. So they count as if they were as far below, and a win
        // brings less, while a loss costs more: whoever rose by them would lose for evenings when alone again.
        if (others.TrueForAll(other => HumanAt(match, other.Seat) is null))
            opponents = own - int.Abs(opponents - own);
        var rank = Rate(account, opponents, score);
        receipt?.Rank = rank;
        AddToTotals(account, hero, score);
        if (hasEarned)
            Pay(account, receipt, outcome.Seconds / 60, hero.Stats, score);
    }

    /// <summary>Pays as soon as the match is booked, also players who are offline by then.</summary>
    /// <param name="receipt">Null when the player has begun another match since.</param>
    private void Pay(Account account, PlayedMatch? receipt, double minutes, InGameStats stats, double score)
    {
        var rules = world.Content.MatchRewards;
        var rewards = rules.RewardsFor(minutes, stats.Kills + stats.Assists / 2.0 + stats.ObjectivesDestroyed * 2, score);
        world.Treasury.Grant(account, rewards);
        account.SetData("XP", account.DataOr("XP", 0) + rules.ExperienceFor(minutes, score));
        if (receipt is not null)
            (receipt.Rewards, receipt.SharesPaid) = (rewards, 1);
    }

    private RankProgressData Rate(Account account, int opponents, double score)
    {
        var (old, tiers) = (account["ELO"], world.Content.Tiers);
        // What a loss costs depends on the rating, not on the chosen tier: playing among beginners makes no loss cheaper.
        var rating = Rating.After(old, opponents, score, tiers.Find(row => old < row.Promote)?.LossShare ?? 1);
        var tier = Math.Clamp(account["Tier"], 1, tiers.Count);
        // A player who has chosen a lower tier stays there until a match takes the rating across one of its limits.
        if (rating >= tiers[tier - 1].Promote && tier < tiers.Count && (old < tiers[tier - 1].Promote || tier == account["MaxTier"]))
            tier++;
        else if (rating < tiers[tier - 1].Demote && tier > 1 && rating < old)
            tier--;
        (account["ELO"], account["MaxELO"]) = (rating, Math.Max(account["MaxELO"], rating));
        (account["Tier"], account["MaxTier"]) = (tier, Math.Max(account["MaxTier"], tier));
        return new() { OldRank = old, NewRank = rating, MaxELO = account["MaxELO"], Tier = tier, MaxTier = account["MaxTier"] };
    }

    private void AddToHistory(Account account, RefereedMatch match, MatchOutcome outcome, HeroOutcome hero)
    {
        var history = account.DataOr("MatchHistory", new SerilizableMatchHistory()).History ?? [];
        history.Add(new()
        {
            matchID = match.RoomName,
            skinID = hero.Skin,
            TimeStamp = Math.Floor(world.NowMilliseconds / 1000),
            Winner = (int)outcome.Winner,
            tier = match.Tier,
            RedStats = Rows(Team.Red),
            BlueStats = Rows(Team.Blue),
        });
        var old = history.SkipLast(KeptMatches).Where(match => match.HasReplay).TakeLast(KeptReplays);
        account.SetData("MatchHistory", new SerilizableMatchHistory { History = [.. old, .. history.TakeLast(KeptMatches)] });

        List<Stats> Rows(Team team) => [.. outcome.Heroes.Where(other => other.Team == team).Select(other => RowOf(match, other))];
    }

    private static Stats RowOf(RefereedMatch match, HeroOutcome hero) => new()
    {
        BackendId = HumanAt(match, hero.Seat)?.Account ?? Stats.BotId,
        Assists = hero.Stats.Assists,
        Skin = hero.Skin,
        Damage = (int)hero.Stats.DamageDone.AsFloat,
        DamageTaken = (int)hero.Stats.DamageTaken.AsFloat,
        Deaths = hero.Stats.Deaths,
        Kills = hero.Stats.Kills,
        Objectives = hero.Stats.ObjectivesDestroyed,
        DisplayName = match.Names[hero.Seat],
        Level = hero.Stats.Level + 1,
        ELO = RatingOf(match, hero.Seat),
    };

    private static void AddToTotals(Account account, HeroOutcome hero, double score)
    {
        var bySkin = account.SkinTotals;
        if (!bySkin.TryGetValue(hero.Skin, out var totals))
            bySkin[hero.Skin] = totals = new HeroTotals();
        totals.Kills += hero.Stats.Kills;
        totals.Deaths += hero.Stats.Deaths;
        totals.Assists += hero.Stats.Assists;
        totals.Won += score == 1 ? 1 : 0;
        totals.Lost += score == 0 ? 1 : 0;
        totals.Played++;
        account.SkinTotals = bySkin;
    }

    private static int RatingOf(RefereedMatch match, int seat) => HumanAt(match, seat)?.Rating ?? match.BotRating;

    private static SeatHolder? HumanAt(RefereedMatch match, int seat) => match.Humans.FirstOrDefault(human => human.Seat == seat);
}
