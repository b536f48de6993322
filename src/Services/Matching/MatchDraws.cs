namespace Thornmaw.Services;

/// <summary>
/// The random seed for each player's next match. It stays the same until a match has counted, so that nobody can leave and
/// come back until the bots suit them.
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
