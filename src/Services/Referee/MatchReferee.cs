using Microsoft.Data.Sqlite;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>
/// Finds out what happened in a match by playing it again, and books that for every seat, whether its player reports or
/// not. A client's word decides only when the referee looks: at a report, and at the latest when the room closes.
/// </summary>
internal sealed class MatchReferee
{
    private const int NameLength = 40;

    /// <summary>From this time on, bots finish a match that all have left, so that nobody escapes a loss by leaving.</summary>
    private const int BindingAfterTicks = 60 * MatchExchange.TicksPerSecond;

    private static readonly TimeSpan RetryAfter = TimeSpan.FromSeconds(3);

    private readonly ScriptWorld _world;
    private readonly Action<string> _log;
    private readonly ConfigurationCheck _check;
    private readonly SeatOutfitter _outfitter;
    private readonly MatchBookkeeper _bookkeeper;
    private readonly Worker _worker;

    /// <summary>Plays abandoned matches on another thread, so that players who wait for a result don't wait for these.</summary>
    private readonly Worker _leftovers;
    private readonly Dictionary<string, RefereedMatch> _undecided = [];
    private long _triedAt;

    public MatchReferee(ScriptWorld world, Action<string> log)
    {
        (_world, _log, _outfitter) = (world, log, new(world.Content, world.Book, log));
        (_check, _bookkeeper, _worker) = (new(world.Content, world.DrawSeed), new(world), world.Core.StartWorker("Referee"));
        _leftovers = world.Core.StartWorker("Leftovers");
        world.Core.Relay.PrepareMatch = Prepare;
        world.Core.Relay.MatchStarted += Begin;
        world.Core.Relay.RoomClosed += room =>
        {
            if (room.Match is not null && _undecided.TryGetValue(room.Match.Id, out var match))
                PlayOn(match, isLastLook: true, world.Core.IsStopping);
        };
        world.Core.OnTick(BookAgain);
    }

    /// <summary>Postpones the script until the caller's match is booked up to the tick that it has reached now.</summary>
    public void CatchUp(ScriptCall call)
    {
        if (!_undecided.TryGetValue(call.Self.LastMatch?.Id ?? "", out var match))
            return;
        if (match.IsStuck)
            throw new RefusedException(ServiceError.NotKept, "The server can't write your match down just now. It goes on trying, and your rewards will come.");
        var tick = match.Exchange.LastTick;
        if (call.Visitor.RequestState is not null || match.BookedTick >= tick)
            return;
        call.Visitor.RequestState = match;
        PlayOn(match, isLastLook: false);
        throw new PostponedException(() => match.BookedTick >= tick || match.IsStuck || !_undecided.ContainsKey(match.Id));
    }

    /// <summary>The match can earn something, and its end is not booked yet.</summary>
    public bool Follows(PlayedMatch match) => _undecided.ContainsKey(match.Id);

    /// <summary>The player's last match is still running and keeps the player's seat.</summary>
    public bool IsAwaited(Account player) =>
        _undecided.TryGetValue(player.LastMatch?.Id ?? "", out var match) && _world.Core.Relay.KeepsSeat(match.RoomName, player.Id);

    private StartMatch Prepare(Room room, StartMatch request)
    {
        if (request.Configuration is null)
            return request;
        var config = _check.Read(request, room);
        _outfitter.Outfit(config, room);
        return new(config.GetActors(), PublishedConfiguration.Write(config));
    }

    private void Begin(Room room, MatchExchange exchange)
    {
        if (exchange.Configuration is null)
            return;
        var config = PublishedConfiguration.Read(exchange.Configuration, new() { GameMode = GameMode.Multiplayer });
        var humans = new List<SeatHolder>();
        foreach (var member in room.Members)
        {
            var seat = Array.IndexOf(exchange.Actors, member.Actor);
            if (seat < 0 || !ConfigurationCheck.HasHero(config.Players![seat]))
                continue;
            var account = _world.Book.Get(member.Account);
            humans.Add(new(seat, account.Id, account["ELO"]));
            _bookkeeper.Begin(account, exchange.Id);
        }
        // Saved now, so that the match doesn't begin if the server can't save.
        _world.Core.Keep();
        // Only fair matches that were made by matchmaking bring rating and rewards.
        if (humans.Count == 0 || room.Matched is null || !_check.IsFairMatch(config))
            return;
        var properties = room.Options.CustomRoomProperties;
        var tier = Math.Clamp(properties.GetValueOrDefault(RoomKeys.Tier) as int? ?? 1, 1, _world.Content.Tiers.Count);
        // Matchmaking's rooms always have one.
        var botRating = (int)properties[RoomKeys.Rating]!;
        _undecided[exchange.Id] = new(exchange, new(exchange, config, _world.Content), room.Name, tier, botRating, humans, NamesIn(config));
    }

    private void PlayOn(RefereedMatch match, bool isLastLook, bool isStopping = false) => (isLastLook ? _leftovers : _worker).Start(() =>
    {
        lock (match)
            LookAt(match, isLastLook, isStopping);
        return match;
    });

    private void LookAt(RefereedMatch match, bool isLastLook, bool isStopping)
    {
        try
        {
            var (deeds, tick, outcome) = (match.Playback.PlayOn(), match.Playback.Tick, match.Playback.Outcome);
            // When the host stops the server, the players haven't abandoned the match.
            if (isLastLook && outcome is null && tick >= BindingAfterTicks && !isStopping)
                outcome = match.Playback.PlayOutAbandoned();
            _world.Core.Post(() =>
            {
                match.Unbooked.AddRange(deeds);
                (match.SeenTick, match.Outcome, match.IsClosed) = (tick, outcome, match.IsClosed || isLastLook);
                Book(match);
            });
        }
        catch (Exception fault)
        {
            _log($"The match {match.Id} in '{match.RoomName}' could not be played again, and pays nothing: {fault}");
            _world.Core.Post(() => _undecided.Remove(match.Id));
        }
    }

    /// <summary>Books what was seen of the match. What can't be saved isn't forgotten, but tried again later.</summary>
    private void Book(RefereedMatch match)
    {
        if (!_undecided.ContainsKey(match.Id))
            return;
        match.Exchange.IsOver = match.Outcome is not null;
        try
        {
            _bookkeeper.Book(match);
            _world.Core.Keep();
        }
        catch (SqliteException fault)
        {
            _world.Core.Undo();
            if (!match.IsStuck)
                _log($"The match {match.Id} in '{match.RoomName}' can't be written down yet: {Store.Describe(fault)}");
            (match.IsStuck, _triedAt) = (true, _world.Time.GetTimestamp());
            return;
        }
        catch (Exception)
        {
            _undecided.Remove(match.Id);
            throw;
        }
        match.Unbooked.Clear();
        (match.BookedTick, match.IsStuck) = (match.SeenTick, false);
        if (match.Outcome is not null || match.IsClosed)
            _undecided.Remove(match.Id);
    }

    private void BookAgain()
    {
        if (_world.Time.GetElapsedTime(_triedAt) < RetryAfter)
            return;
        foreach (var match in _undecided.Values.Where(match => match.IsStuck).ToArray())
            Book(match);
    }

    private static List<string> NamesIn(RuntimeConfig config) =>
        [.. (config.aiPlayers ?? config.Players!).Select(seat => string.Concat((seat?.Username ?? "").Take(NameLength)))];
}
