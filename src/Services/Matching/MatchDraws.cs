namespace Thornmaw.Services;

/// <summary>
/// What chance has drawn for each player's next match. It stays until a match has counted, or somebody would leave and come back until the
/// bots suit.
/// </summary>
internal sealed class MatchDraws(AccountBook book, Func<int> draw)
{
    private readonly Dictionary<string, (int MatchesPlayed, int Seed)> _drawn = [];

    public int SeedFor(string account)
    {
        var played = book.Get(account).MatchesPlayed;
        if (!_drawn.TryGetValue(account, out var last) || last.MatchesPlayed != played)
            _drawn[account] = last = (played, draw());
        return last.Seed;
    }
}
