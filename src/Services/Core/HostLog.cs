namespace Thornmaw.Services;

/// <summary>Tells whoever runs the server that players come and go, and that matches begin and end.</summary>
internal sealed class HostLog
{
    private static readonly TimeSpan LookEvery = TimeSpan.FromSeconds(1);

    private readonly ServiceCore _core;
    private readonly AccountBook _book;
    private readonly Action<string> _tell;
    private readonly Dictionary<Room, string> _matches = [];
    private Dictionary<string, string> _players = [];
    private long _lookedAt;

    public HostLog(ServiceCore core, AccountBook book, Action<string> tell)
    {
        (_core, _book, _tell, _lookedAt) = (core, book, tell, core.Time.GetTimestamp());
        core.OnTick(Look);
    }

    private void Look()
    {
        if (_core.Time.GetElapsedTime(_lookedAt) < LookEvery)
            return;
        _lookedAt = _core.Time.GetTimestamp();
        LookForPlayers();
        LookForMatches();
    }

    private void LookForPlayers()
    {
        var before = _players;
        _players = _core.Visitors.Select(visitor => visitor.AccountId).OfType<string>().Distinct().ToDictionary(id => id, NameOf);
        foreach (var (id, name) in _players.Where(player => !before.ContainsKey(player.Key)))
            _tell($"{name} is here. {Count()}");
        foreach (var (id, name) in before.Where(player => !_players.ContainsKey(player.Key)))
            _tell($"{name} has left. {Count()}");

        string Count() => _players.Count == 1 ? "1 player is on the server." : $"{_players.Count} players are on the server.";
    }

    private void LookForMatches()
    {
        var played = _core.Visitors.Select(_core.Relay.RoomOf).OfType<Room>().Where(room => room.Match is not null).ToHashSet();
        foreach (var room in played.Where(room => !_matches.ContainsKey(room)))
        {
            _matches[room] = string.Join(", ", room.Members.Where(member => !member.IsSpectator).Select(member => NameOf(member.Account)));
            _tell($"A match begins: {_matches[room]}.");
        }
        foreach (var (room, players) in _matches.Where(match => !played.Contains(match.Key)).ToArray())
        {
            _matches.Remove(room);
            _tell($"A match is over: {players}.");
        }
    }

    /// <summary>Players choose their names, so nothing in one may move the host's cursor.</summary>
    private string NameOf(string account) => string.Concat((_book.FindProfile(account)?.DisplayName ?? "Somebody").Where(letter => !char.IsControl(letter)));
}
