using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Picks progress entries. Every list that is not empty must accept the entry; a filter "equals" whatever it accepts.</summary>
[Storable]
public sealed class ChallengeProgressFilter : IEquatable<ChallengeProgress>
{
    public List<IntFilter> amounts;
    public List<string> keys;
    public List<IntFilter> seasons;
    public List<bool> singleMatches;
    public List<bool> successes;
    public List<bool> granteds;
    public List<string> types;
    public List<IntFilter> weeks;

    public ChallengeProgressFilter() : this(amounts: null) { }

    public ChallengeProgressFilter(
        IEnumerable<IntFilter>? amounts = null, IEnumerable<string>? keys = null, IEnumerable<IntFilter>? seasons = null,
        IEnumerable<bool>? singleMatches = null, IEnumerable<bool>? successes = null, IEnumerable<bool>? granteds = null,
        IEnumerable<string>? types = null, IEnumerable<IntFilter>? weeks = null)
    {
        this.amounts = [.. amounts ?? []];
        this.keys = [.. keys ?? []];
        this.seasons = [.. seasons ?? []];
        this.singleMatches = [.. singleMatches ?? []];
        this.successes = [.. successes ?? []];
        this.granteds = [.. granteds ?? []];
        this.types = [.. types ?? []];
        this.weeks = [.. weeks ?? []];
    }

    public static bool operator ==(ChallengeProgressFilter filter, ChallengeProgress? progress) => filter.Equals(progress);
    public static bool operator !=(ChallengeProgressFilter filter, ChallengeProgress? progress) => !filter.Equals(progress);
    public static bool operator ==(ChallengeProgress? progress, ChallengeProgressFilter filter) => filter.Equals(progress);
    public static bool operator !=(ChallengeProgress? progress, ChallengeProgressFilter filter) => !filter.Equals(progress);

    public bool Equals(ChallengeProgress? progress) => progress is not null
        && Accepts(amounts, progress.Amount) && Accepts(keys, progress.Key) && Accepts(seasons, progress.Season)
        && Accepts(singleMatches, progress.SingleMatch) && Accepts(successes, progress.Success) && Accepts(granteds, progress.Granted)
        && Accepts(types, progress.Type) && Accepts(weeks, progress.Week);

    public override bool Equals(object? other) => Equals(other as ChallengeProgress);

    public override int GetHashCode() => FilterHash.Of(this);

    private static bool Accepts<TTest, TValue>(List<TTest> tests, TValue value) where TTest : IEquatable<TValue> =>
        tests.Count == 0 || tests.Exists(test => test.Equals(value));
}
