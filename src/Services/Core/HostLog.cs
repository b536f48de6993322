namespace Thornmaw.Services;

/// <summary>Tells whoever runs the server that players come and go, and that matches begin and end.</summary>
internal sealed class HostLog
{
    private static readonly TimeSpan LookEvery = TimeSpan.FromSeconds(1);

    private readonly ServiceCore _core;
    private readonly AccountBook _book;
    private readonly Action<string> _tell;
    private readonly Dictionary<Room, string> _matches = [];
    private HashSet<string> _players = [];
    private long _lookedAt;

    public HostLog(ServiceCore core, AccountBook book, Action<string> tell)
    {
        (_core, _book, _tell, _lookedAt) = (core, book, tell, core.Time.GetTimestamp());
        core.OnTick(Look);
        core.Relay.MatchStarted += (room, _) => Begin(room);
        core.Relay.RoomClosed += End;
    }

    /// <summary>Compares the players only once a second, since a line that breaks is soon followed by the next.</summary>
    private void Look()
    {
        if (_core.Time.GetElapsedTime(_lookedAt) < LookEvery)
            return;
        _lookedAt = _core.Time.GetTimestamp();
        var before = _players;
        _players = [.. _core.Visitors.Select(visitor => visitor.AccountId).OfType<string>()];
        foreach (var id in _players.Except(before))
            _tell($"{NameOf(id)} is here. {Count()}");
        foreach (var id in before.Except(_players))
            _tell($"{NameOf(id)} has left. {Count()}");

        string Count() => _players.Count == 1 ? "1 player is on the server." : $"{_players.Count} players are on the server.";
    }

    private void Begin(Room room)
    {
        _matches[room] = string.Join(", ", room.Members.Where(member => !member.IsSpectator).Select(member => NameOf(member.Account)));
        _tell($"A match begins: {_matches[room]}.");
    }

    /// <summary>A match is over when its room closes: until then, somebody may come back to it.</summary>
    private void End(Room room)
    {
        if (_matches.Remove(room, out var players))
            _tell($"A match is over: {players}.");
    }

    /// <summary>Players choose their names, so control characters are removed, which could garble the host's terminal.</summary>
    private string NameOf(string account) => string.Concat((_book.FindProfile(account)?.DisplayName ?? "Somebody").Where(letter => !char.IsControl(letter)));
}
