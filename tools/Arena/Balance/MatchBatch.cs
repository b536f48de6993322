using Thornmaw.Client;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>The matches of consecutive seeds. They can be played in parallel, and again with something changed.</summary>
internal sealed record MatchBatch(int FirstSeed, int Count, int Cores, string? Map, string? Tier)
{
    public T[] Play<T>(Func<RuntimeConfig, T> play)
    {
        var configs = Enumerable.Range(FirstSeed, Count).Select(seed => BotMatch.Create(seed, Map, tier: Tier)).ToArray();
        var results = new T[Count];
        Parallel.For(0, Count, new ParallelOptions { MaxDegreeOfParallelism = Cores }, i => results[i] = play(configs[i]));
        return results;
    }
}
