using Thornmaw.Client;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>The matches of consecutive seeds. They can be played in parallel, and again with something changed.</summary>
/// <param name="Rank">How many ranks of each stat everybody has.</param>
internal sealed record MatchBatch(int FirstSeed, int Count, int Cores, string? Map, string? Tier, int Rank)
{
    public T[] Play<T>(Func<RuntimeConfig, T> play)
    {
        var configs = Enumerable.Range(FirstSeed, Count).Select(Create).ToArray();
        var results = new T[Count];
        Parallel.For(0, Count, new ParallelOptions { MaxDegreeOfParallelism = Cores }, i => results[i] = play(configs[i]));
        return results;
    }

    private RuntimeConfig Create(int seed)
    {
        var config = BotMatch.Create(seed, Map, tier: Tier);
        RankTrial.GiveToAll(config, Rank);
        return config;
    }
}
