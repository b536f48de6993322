using Thornmaw.Client;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>Shows what a simple way to play brings, alone or as a whole team, next to the bots in the same seats.</summary>
internal static unsafe class StyleTrial
{
    /// <summary>The seats of Blue.</summary>
    private static readonly int[] Seats = [0, 2, 4];

    private static readonly (string Name, Func<int, ScriptedPlayer> Create)[] Styles =
    [
        ("rush", static seat => new RushingPlayer(seat)),
        ("stand", static seat => new StandingPlayer(seat)),
        ("hide", static seat => new HidingPlayer(seat)),
        ("farm", static seat => new FarmingPlayer(seat)),
        ("kite", static seat => new KitingPlayer(seat)),
        ("begin", static seat => new BeginningPlayer(seat)),
    ];

    private readonly record struct Result(bool Won, double Minutes, double Level, double OthersLevel, double Deaths, double DeadShare);

    /// <param name="name">One style, or "all".</param>
    /// <param name="hero">The hero that all the players play; null for those that their bots would.</param>
    /// <param name="killstreak">What each of the players calls on structures; null for nothing.</param>
    /// <param name="rating">The room's, for players who are past their first matches; null for bots that don't follow it.</param>
    public static void Show(MatchBatch batch, string name, string? hero, KillstreakData? killstreak, int? rating)
    {
        var styles = Styles.Where(style => name == "all" || style.Name == name).ToArray();
        if (styles.Length == 0)
            throw new ArgumentException($"There is no style '{name}', only {string.Join(", ", Styles.Select(style => style.Name))} and all.");
        var data = hero == null ? null : BotMatch.Heroes.FirstOrDefault(known => known.Name == hero)
            ?? throw new ArgumentException($"There is no hero '{hero}', only {string.Join(", ", BotMatch.Heroes.Select(known => known.Name))}.");

        var bots = batch.Play(config => Play(config, null, [], data, null, null));
        Console.WriteLine(
            $"{batch.Tier ?? "full",-10}{"players",8}{"won",6}{"the bots",10}{"minutes",9}{"in time",9}{"level",7}{"others",8}{"deaths",8}{"dead",7}");
        foreach (var (style, create) in styles)
        {
            foreach (var seats in (int[][])[Seats[..1], Seats])
            {
                var results = batch.Play(config => Play(config, create, seats, data, killstreak, rating));
                Console.WriteLine(
                    $"{style,-10}{seats.Length,8}{Share(results),5:0}%{Share(bots),9:0}%{results.Average(static result => result.Minutes),9:0.0}"
                    + $"{BalanceCommand.PercentInTime(results.Select(static result => result.Minutes)),8:0}%"
                    + $"{results.Average(static result => result.Level),7:0.0}{results.Average(static result => result.OthersLevel),8:0.0}"
                    + $"{results.Average(static result => result.Deaths),8:0.0}{100 * results.Average(static result => result.DeadShare),6:0}%");
            }
        }
    }

    private static double Share(Result[] results) => 100.0 * results.Count(static result => result.Won) / results.Length;

    private static Result Play(
        RuntimeConfig config, Func<int, ScriptedPlayer>? create, int[] seats, HeroData? hero, KillstreakData? killstreak, int? rating)
    {
        if (hero != null)
            config.aiPlayers![0]!.CharacterData = hero;
        foreach (var seat in seats)
            BotMatch.SeatPlayer(config, hero ?? (HeroData)config.aiPlayers![seat]!.CharacterData.Instance!, killstreak, seat);

        ScriptedPlayer[] players = [.. seats.Select(seat => create!(seat))];
        if (rating != null || players.Any(static player => player is BeginningPlayer))
        {
            var humans = config.Players!.Where(static seat => seat.actorID > 0);
            RankTrial.Balance(config, [.. humans], gamesPlayed: rating == null ? 0 : RankTrial.GamesPlayed, rating);
        }
        long deadTicks = 0;
        var run = new MatchRun(config, rollback: 0) { Players = players, Watcher = Watch };
        run.Play();
        var all = Enumerable.Range(0, GameController.AllPlayersSize).Where(seat => HeroOf(run.Frame, seat) != null).ToLookup(seats.Contains, Stats);
        return new(
            run.Winner == Team.Blue, run.Ticks / (60.0 * MatchRun.TicksPerSecond), Mean(all[true], static stats => stats.Level),
            Mean(all[false], static stats => stats.Level), Mean(all[true], static stats => stats.Deaths),
            deadTicks / (double)run.Ticks / Math.Max(1, seats.Length));

        void Watch(Frame frame) => deadTicks += seats.Count(seat => HeroOf(frame, seat) is var hero && hero != null && hero->CharacterStatus.IsDead);
        InGameStats Stats(int seat) => HeroOf(run.Frame, seat)->CharacterStatus.Stats;
    }

    private static Character* HeroOf(Frame frame, int seat) => frame.GetCharacter(frame.Global->GameController.AllPlayers[seat]);

    private static double Mean(IEnumerable<InGameStats> stats, Func<InGameStats, double> value) => stats.Select(value).DefaultIfEmpty().Average();
}
