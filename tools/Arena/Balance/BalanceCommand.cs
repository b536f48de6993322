using Thornmaw.Client;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>Plays many matches of bots and shows whether teams and heroes are a match for each other.</summary>
internal static unsafe class BalanceCommand
{
    public const string Help =
        "[MATCHES] [--map NAME] [--tier beginner|learner] [--from SEED] [--cores N]: plays many matches of bots and shows who wins how often"
        + "\n            with --rank N: everybody has N bought ranks of each stat, also with --killstreak and --style"
        + "\n            with --killstreak NAME|all: the same matches with a player in the first seat who only farms and calls that killstreak"
        + "\n            with --style NAME|all [--hero NAME] [--killstreak NAME]: matches with one and with three simple players, at all tiers or at one"
        + "\n            with --rating N: the bots are as strong as for players of that rating, only with --style"
        + "\n            with --ranks: the same matches for a player of a bot's skill with no, half and all ranks, at a middle and at a high rating";

    private const int ShortestMinutes = 6;
    private const int LongestMinutes = 14;

    /// <summary>The tiers to play in; null is the one that has everything.</summary>
    private static readonly string?[] Tiers = ["beginner", "learner", null];

    private readonly record struct Entry(string Hero, bool Won, InGameStats Stats);

    private readonly record struct Result(int Seed, Team? Winner, double Minutes, Entry[] Heroes, StuckWatch Stuck, HabitWatch Habits);

    public static int Run(string[] args)
    {
        _ = int.TryParse(args.FirstOrDefault(), out var count);
        Arguments.Check(args[(count > 0 ? 1 : 0)..], $"balance {Help}",
            ["--map", "--tier", "--rank", "--from", "--cores", "--killstreak", "--style", "--hero", "--rating"], "--ranks");
        var matches = count > 0 ? count : 100;
        var map = Option(args, "--map");
        var tier = Option(args, "--tier");
        var rank = Number(args, "--rank") ?? 0;
        var firstSeed = Number(args, "--from") ?? 1;
        var cores = Number(args, "--cores") ?? Environment.ProcessorCount;
        var log = new MatchLog();
        MatchContent.Load();

        var killstreaks = KillstreakTrial.Named(Option(args, "--killstreak"));
        if (Option(args, "--style") is { } style)
        {
            if (killstreaks.Length > 1)
                throw new ArgumentException("--style needs the name of one killstreak.");
            var rating = Number(args, "--rating");
            foreach (var one in tier == null ? Tiers : [tier])
                StyleTrial.Show(new(firstSeed, matches, cores, map, one, rank), style, Option(args, "--hero"), killstreaks.SingleOrDefault(), rating);
            log.Summarise();
            return log.Errors == 0 ? 0 : 1;
        }

        var batch = new MatchBatch(firstSeed, matches, cores, map, tier, rank);
        if (args.Contains("--ranks"))
        {
            RankTrial.Show(batch);
            log.Summarise();
            return log.Errors == 0 ? 0 : 1;
        }

        var results = batch.Play(Play);
        ShowMatches(results);
        ShowHabits([.. results.Select(static result => result.Habits)]);
        ShowHeroes(results.SelectMany(result => result.Heroes));
        if (killstreaks.Length > 0)
            KillstreakTrial.Show(batch, killstreaks, botWins: results.Count(result => result.Winner == Team.Blue));
        log.Summarise();
        return log.Errors == 0 ? 0 : 1;
    }

    /// <summary>How many of the matches are as long as a match should be.</summary>
    public static double PercentInTime(IEnumerable<double> lengths) =>
        100 * lengths.Average(static minutes => minutes is >= ShortestMinutes and <= LongestMinutes ? 1.0 : 0);

    private static string? Option(string[] args, string name) =>
        Array.IndexOf(args, name) is var at and >= 0 && at + 1 < args.Length ? args[at + 1] : null;

    private static int? Number(string[] args, string name) => Option(args, name) is not { } text ? null
        : int.TryParse(text, out var number) && number > 0 ? number
        : throw new ArgumentException($"{name} needs a number above 0, not '{text}'.");

    private static Result Play(RuntimeConfig config)
    {
        var stuck = new StuckWatch();
        var habits = new HabitWatch();
        var run = new MatchRun(config, rollback: 0) { Watcher = frame => { stuck.Watch(frame); habits.Watch(frame); } };
        run.Play();
        var heroes = new List<Entry>();
        for (var seat = 0; seat < GameController.AllPlayersSize; seat++)
        {
            var hero = run.Frame.GetCharacter(run.Frame.Global->GameController.AllPlayers[seat]);
            if (hero != null)
                heroes.Add(new Entry(HeroOf((HeroData)hero->CharacterData), hero->CharacterStatus.Team == run.Winner, hero->CharacterStatus.Stats));
        }

        return new Result(config.Seed, run.Winner, run.Ticks / (double)MatchRun.TicksPerSecond / 60, [.. heroes], stuck, habits);
    }

    /// <summary>Skins play like the hero whose abilities they share.</summary>
    private static string HeroOf(HeroData data) =>
        BotMatch.Heroes.First(hero => hero is not SkinData && hero.BasicAbility.Guid == data.BasicAbility.Guid).Name;

    private static void ShowMatches(Result[] results)
    {
        var lengths = results.Select(result => result.Minutes).Order().ToArray();
        Console.WriteLine(
            $"{results.Length} matches: Blue won {results.Count(result => result.Winner == Team.Blue)}, Red "
            + $"{results.Count(result => result.Winner == Team.Red)}, nobody {results.Count(result => result.Winner == null)}");
        Console.WriteLine(
            $"minutes: {lengths[0]:0.0} (seed {results.MinBy(result => result.Minutes).Seed}) to {lengths[^1]:0.0} (seed "
            + $"{results.MaxBy(result => result.Minutes).Seed}), half of them under {lengths[lengths.Length / 2]:0.0}, spread {Spread(lengths):0.00}");
        Console.WriteLine(
            $"{PercentInTime(lengths):0.0} % last "
            + $"{ShortestMinutes} to {LongestMinutes} minutes; {lengths.Count(minutes => minutes < ShortestMinutes)} are shorter");
        var worst = results.MaxBy(result => result.Stuck.LongestSeconds);
        Console.WriteLine(
            $"a bot pushed against one spot for over {StuckWatch.LimitSeconds} s in {results.Count(result => result.Stuck.IsOverLimit)} matches; "
            + $"longest: {worst.Stuck.LongestSeconds:0.0} s (seed {worst.Seed}, {worst.Stuck.Description})");
    }

    private static void ShowHabits(HabitWatch[] habits)
    {
        var rests = habits.SelectMany(static habit => habit.HealthAfterRest).DefaultIfEmpty().ToArray();
        var distances = habits.SelectMany(static habit => habit.ShootingDistances).DefaultIfEmpty().ToArray();
        var near = habits.Sum(static habit => habit.Defenders.Near) / (double)Math.Max(1, habits.Sum(static habit => habit.Defenders.Living));
        Console.WriteLine(
            $"bots leave home with {100 * rests.Average():0} % health ({rests.Length} times); {100 * near:0} % of those alive are near a struck nexus; "
            + $"shooters stand {distances.Average():0.0} from their enemy");
        var deaths = habits.Sum(static habit => habit.Deaths.All) / 100.0;
        Console.WriteLine(
            $"{habits.Sum(static habit => habit.Deaths.Alone) / deaths:0} % of the dead had no friend within {HabitWatch.InFight}, "
            + $"{habits.Sum(static habit => habit.Deaths.Outnumbered) / deaths:0} % were alone against two or three");
    }

    /// <summary>The standard deviation.</summary>
    private static double Spread(double[] values) => Math.Sqrt(values.Average(value => value * value) - Math.Pow(values.Average(), 2));

    private static void ShowHeroes(IEnumerable<Entry> entries)
    {
        Console.WriteLine($"{"hero",-18}{"played",7}{"won",6}{"level",7}{"kills",7}{"deaths",7}{"assists",8}{"camps",7}{"damage",8}{"healing",8}");
        foreach (var hero in entries.GroupBy(entry => entry.Hero).OrderByDescending(hero => hero.Average(entry => entry.Won ? 1 : 0)))
        {
            double Mean(Func<InGameStats, double> value) => hero.Average(entry => value(entry.Stats));
            Console.WriteLine(
                $"{hero.Key,-18}{hero.Count(),7}{hero.Average(entry => entry.Won ? 100 : 0),5:0}%{Mean(stats => stats.Level),7:0.0}"
                + $"{Mean(stats => stats.Kills),7:0.0}{Mean(stats => stats.Deaths),7:0.0}{Mean(stats => stats.Assists),8:0.0}"
                + $"{Mean(stats => stats.CampsDefeated),7:0.0}{Mean(stats => (double)stats.DamageDone),8:0}"
                + $"{Mean(stats => (double)stats.HealingDone),8:0}");
        }
    }
}
