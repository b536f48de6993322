using System.Globalization;
using Thornmaw.Client;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>Plays many matches of bots, several at once, and tells whether both sides and all heroes win their share.</summary>
internal static class SeriesCommand
{
    public const string Help = "[MATCHES] [--map NAME] [--from SEED]: plays many matches of bots and counts who wins";

    public static int Run(string[] args)
    {
        var (matches, map, first) = (100, (string?)null, 1);
        for (var i = 0; i < args.Length; i++)
        {
            if (args[i] == "--map" && i + 1 < args.Length) map = args[++i];
            else if (args[i] == "--from" && i + 1 < args.Length) first = Number(args[++i]);
            else matches = Number(args[i]);
        }

        var log = new MatchLog();
        MatchContent.Load();
        var results = new Result[matches];
        Parallel.For(0, matches, new ParallelOptions { MaxDegreeOfParallelism = Math.Max(1, Environment.ProcessorCount / 2) }, index =>
        {
            var config = BotMatch.Create(first + index, map);
            var run = new MatchRun(config, rollback: 0);
            run.Play((_, _) => { }, null);
            results[index] = new(first + index, run.Winner, run.Ticks / (double)MatchRun.TicksPerSecond / 60, [.. config.aiPlayers!.Select(seat => (HeroOf(seat), seat.Team))]);
        });

        var byLength = results.OrderBy(result => result.Minutes).ToArray();
        Console.WriteLine($"length  {byLength[0].Minutes:0.0} (seed {byLength[0].Seed}) to {byLength[^1].Minutes:0.0} (seed {byLength[^1].Seed}) minutes; one in ten below {byLength[matches / 10].Minutes:0.0}, half below {byLength[matches / 2].Minutes:0.0}, one in ten above {byLength[matches * 9 / 10].Minutes:0.0}");
        foreach (var winner in results.GroupBy(result => result.Winner).OrderBy(group => group.Key))
            Console.WriteLine($"{winner.Key?.ToString() ?? "nobody",-7} wins {winner.Count()}");
        foreach (var hero in results.SelectMany(result => result.Seats.Select(seat => (seat.Hero, Won: seat.Team == result.Winner))).GroupBy(seat => seat.Hero).OrderBy(group => group.Key))
            Console.WriteLine($"{hero.Key,-22} wins {hero.Count(seat => seat.Won) * 100.0 / hero.Count(),3:0} % of {hero.Count()}");
        log.Summarise();
        return log.Errors > 0 || results.Any(result => result.Winner is null) ? 1 : 0;
    }

    // A skin plays like its hero; its name says which.
    private static string HeroOf(RuntimePlayer seat) => seat.CharacterData.Instance!.Name.Split('-')[0];

    private static int Number(string text) =>
        int.TryParse(text, CultureInfo.InvariantCulture, out var number) && number > 0 ? number : throw new ArgumentException($"'{text}' is no number. arena series {Help}");

    private sealed record Result(int Seed, Team? Winner, double Minutes, (string Hero, Team Team)[] Seats);
}
