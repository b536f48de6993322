using Thornmaw.Client;
using Thornmaw.Services;

namespace Thornmaw.Arena;

/// <summary>Plays a whole season on the real server, three matches a day and half of them won, and shows whether progress is fair.</summary>
internal static class ProgressCommand
{
    public const string Help = "[PLAYERS]: plays a season on the server's rules and shows when heroes, tiers, the pass and its last level are reached";

    private const int SampleMatches = 8;
    private const int DaysForAllHeroes = 14;
    private const int DaysForKillstreaks = 7;

    public static int Run(string[] args)
    {
        _ = int.TryParse(args.FirstOrDefault(), out var count);
        Arguments.Check(args[(count > 0 ? 1 : 0)..], $"progress {Help}", []);
        var players = count > 0 ? count : 10;
        MatchContent.Load();
        var content = ServerContent.Read();
        var days = content.Challenges.Max(challenge => challenge.Week) * 7;
        var samples = PlaySamples(content);

        Console.WriteLine($"{"day",4}{"gold",7}{"gems",6}{"heroes",8}{"pass",6}{"level",7}{"tier",6}");
        var seasons = Enumerable.Range(0, players).Select(seed => PlaySeason(content, samples, seed, days, buysPass: true)).ToList();
        foreach (var day in seasons[0].Where(day => day.Day <= 7 || day.Day % 7 == 0))
            Console.WriteLine($"{day.Day,4}{day.Gold,7}{day.Gems,6}{day.Heroes,8}{(day.HasPass ? "yes" : "no"),6}{day.PassLevel,7}{day.Tier,6}");

        var heroCount = content.Catalogue("VirtualGoods").Count(item => content.HeroOf(item.ItemId) == item.ItemId);
        var lastLevel = content.PassRewards.Max(reward => reward.PassLevel);
        var withoutPass = Enumerable.Range(0, players).Select(seed => PlaySeason(content, samples, seed, days, buysPass: false)).ToList();
        Console.WriteLine($"\n{players} players, who open their chests, watch no video and buy only heroes and the pass:");
        var isFair = Judge($"all {heroCount} heroes", seasons, day => day.Heroes == heroCount, DaysForAllHeroes)
            & Judge("tier 2, with killstreaks", seasons, day => day.Tier >= 2, DaysForKillstreaks)
            & Judge("tier 3, the whole arena", seasons, day => day.Tier >= 3, days / 2)
            & Judge("the pass", seasons, day => day.HasPass, days / 2)
            & Judge($"level {lastLevel}", seasons, day => day.PassLevel == lastLevel, days)
            & Judge($"level {lastLevel} without the pass", withoutPass, day => day.PassLevel == lastLevel, days);
        return isFair ? 0 : 1;
    }

    /// <summary>Real matches of bots in the first tier, watched by the server's referee. The players take turns in their seats.</summary>
    private static SampleMatch[] PlaySamples(ServerContent content)
    {
        using var server = new SeasonPlayer(content, seed: 0);
        var playbacks = Enumerable.Range(1, SampleMatches)
            .Select(seed => new MatchPlayback(server.NewExchange(), BotMatch.Create(seed, null, tier: "beginner"), content)).ToList();
        var samples = playbacks.Select(playback => new SampleMatch(playback, playback.PlayBots())).ToArray();
        var heroes = samples.Sum(sample => sample.Playback.Outcome!.Heroes.Count);
        var deeds = samples.SelectMany(sample => sample.Deeds).CountBy(deed => deed.Name).Select(deed => $"{deed.Key} {(double)deed.Value / heroes:0.0}");
        Console.WriteLine($"A hero's match, from {SampleMatches} of bots: {string.Join(", ", deeds)}\n");
        return samples;
    }

    private static List<DayReport> PlaySeason(ServerContent content, SampleMatch[] samples, int seed, int days, bool buysPass)
    {
        using var player = new SeasonPlayer(content, seed);
        return [.. Enumerable.Range(1, days).Select(day => player.PlayDay(day, samples, buysPass))];
    }

    private static bool Judge(string goal, List<List<DayReport>> seasons, Predicate<DayReport> isReached, int lastDay)
    {
        var days = seasons.Select(season => season.Find(isReached)?.Day).ToList();
        var isFair = days.TrueForAll(day => day <= lastDay);
        var missed = days.Count(day => day is null) is > 0 and var never ? $", never for {never}" : "";
        Console.WriteLine($"  {goal,-28}on day {days.Min()} to {days.Max()}{missed}; the aim is day {lastDay}: {(isFair ? "met" : "MISSED")}");
        return isFair;
    }
}
