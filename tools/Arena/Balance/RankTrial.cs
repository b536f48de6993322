using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>Shows what bought ranks are worth to a player who is neither better nor worse than the bots: a bot with a player's ranks.</summary>
internal static class RankTrial
{
    /// <summary>Enough that the player doesn't get a newcomer's help.</summary>
    public const int GamesPlayed = 100;

    /// <summary>Where bots are as strong as such a player without ranks, and nearly at the top.</summary>
    private static readonly int[] Ratings = [1320, 2000];

    private static readonly Lazy<Dictionary<string, string>> TitleData = new(static () => ServerContent.Read().TitleData);

    public static void Show(MatchBatch batch)
    {
        var allRanks = int.Parse(TitleData.Value["MaxModRank"]);
        int[] ranks = [0, allRanks / 2, allRanks];
        Console.WriteLine($"{"rating",-8}{string.Concat(ranks.Select(static rank => $"{$"rank {rank}",10}"))}");
        foreach (var rating in Ratings)
        {
            Console.Write($"{rating,-8}");
            foreach (var rank in ranks)
            {
                var wins = batch.Play(config => Play(config, rank, rating)).Count(static isWon => isWon);
                Console.Write($"{100.0 * wins / batch.Count,9:0}%");
            }
            Console.WriteLine();
        }
    }

    /// <summary>Gives everybody the same ranks, and lets them count as they would if the server had brought six such players together.</summary>
    public static void GiveToAll(RuntimeConfig config, int rank)
    {
        var everybody = config.aiPlayers!.OfType<RuntimePlayer>().ToArray();
        foreach (var player in everybody)
            player.ProfileStatBoosts = EachStat(rank);
        Balance(config, everybody, GamesPlayed, rating: null);
    }

    /// <summary>Balances the match as the server does for players whom bots join.</summary>
    public static void Balance(RuntimeConfig config, RuntimePlayer[] humans, int gamesPlayed, int? rating)
    {
        // Read for every match: a modifier keeps the seed of its match, and matches are played in parallel.
        var modifiers = Json.Read<SerializableStatModifiers>(TitleData.Value["StatModifiers"])!.ToList(Console.Error.WriteLine);
        StatModifier.ApplyAll(humans, [.. config.aiPlayers!.Except(humans)], modifiers, new(gamesPlayed, config.Seed, rating));
    }

    private static bool Play(RuntimeConfig config, int rank, int rating)
    {
        var player = config.aiPlayers![0]!;
        player.ProfileStatBoosts = EachStat(rank);
        Balance(config, [player], GamesPlayed, rating);
        var run = new MatchRun(config, rollback: 0);
        run.Play();
        return run.Winner == player.Team;
    }

    private static ProfileStatBoosts EachStat(int rank) => new() { SpeedMod = rank, HealthMod = rank, AttackMod = rank, ArmorMod = rank };
}
