using Thornmaw.Client;
using Thornmaw.Lockstep;
using Thornmaw.Services;

namespace Thornmaw.Arena;

/// <summary>One match of two to six scripted clients on a server of its own. The seed decides everything, so a failure can be repeated.</summary>
internal sealed class SoakMatch : IDisposable
{
    private static readonly TimeSpan Step = TimeSpan.FromSeconds(1 / 30.0);
    private static readonly TimeSpan MeanTimeBetweenDrops = TimeSpan.FromMinutes(3);

    /// <summary>The least share of ticks in which heroes obey. The worst line's gaps cost about 3 of every 22 seconds.</summary>
    private const int LeastObeyedPercent = 70;

    // Only a fallen nexus ends a match, and players who steer at random can take long over that.
    private static readonly TimeSpan TimeLimit = TimeSpan.FromMinutes(60);

    private readonly DrivenClock _clock = new();
    private readonly int _seed;
    private readonly Random _random;
    private readonly Action<string> _fault;
    private readonly ServiceCore _server;
    private readonly SoakClient[] _clients;
    private bool _isPublished;

    public SoakMatch(int seed, Action<string> fault)
    {
        (_seed, _random, _fault) = (seed, new(seed), fault);
        var content = ServerContent.Read();
        // Players get only what they own, and every skin and killstreak is to be tried.
        content.Start.Items.AddRange(content.Catalogue("VirtualGoods").Where(good => good.ItemClass is "Skin" or "Killstreak").Select(good => good.ItemId));
        _server = new(new() { Content = content, IsDriven = true, Time = _clock, Log = fault, DrawSeed = () => seed });
        _clients =
        [
            .. Enumerable.Range(0, 2 + seed % 5).Select(index =>
                new SoakClient(index, _server, index == 1 ? BadLine.Worst : BadLine.Usual, _clock, new(_random.Next()), fault)),
        ];
    }

    /// <summary>Every client has seen the end, also those who had dropped out.</summary>
    public bool IsFinished => _clients.All(static client => client.Result != null);

    public bool IsDesynced =>
        _clients.Any(static client => client.Desync != null) || _clients.Select(static client => client.Result).OfType<SoakResult>().Distinct().Count() > 1;

    public void Play()
    {
        for (var played = TimeSpan.Zero; played < TimeLimit && !IsFinished; played += Step)
        {
            _clock.Advance(Step);
            _server.Step();
            foreach (var client in _clients)
                client.Update();
            if (!_isPublished)
                PublishWhenAllAreThere();
            else if (_random.NextDouble() < Step / MeanTimeBetweenDrops)
                DropSomebody();
        }
        foreach (var (index, client) in _clients.Index())
        {
            if (client.ObeyedPercent < LeastObeyedPercent)
                _fault($"The hero of client {index} has obeyed in {client.ObeyedPercent} % of its ticks.");
        }
    }

    public override string ToString() =>
        $"{_clients.Length} clients, {_clients.Sum(static client => client.Rejoins)} rejoins, {_clients[1].ObeyedPercent} % obeyed on the worst line, "
        + (IsDesynced ? $"DESYNC{FirstDifference()}" : IsFinished ? _clients[0].Result!.ToString() : "NOT FINISHED");

    public void Dispose() => _server.Dispose();

    /// <summary>Since when the machines differ, and in what. Empty if nothing but their last frames did.</summary>
    private string FirstDifference()
    {
        if (_clients.Min(static client => client.Desync?.Tick) is not { } tick)
            return "";
        string[] dumps = [.. _clients.Where(client => client.Desync?.Tick == tick).Select(static client => client.Desync!.Dump).OfType<string>().Distinct()];
        var values = dumps is [var one, var other, ..]
            ? $"\nOne machine:{FrameDifference.FirstValues(one, other)}\nAnother:{FrameDifference.FirstValues(other, one)}"
            : "";
        return $" by tick {tick}{values}";
    }

    private void PublishWhenAllAreThere()
    {
        if (!_clients.All(static client => client.Relay.InRoom))
            return;
        var config = BotMatch.Create(_seed);
        config.GameMode = GameMode.Multiplayer;
        foreach (var (seat, client) in _clients.Index())
        {
            config.Players![seat] = config.aiPlayers![seat];
            config.Players[seat].actorID = client.Relay.LocalPlayer.ActorNumber;
        }
        _clients.Single(static client => client.Relay.IsMasterClient).Publish(config);
        _isPublished = true;
    }

    private void DropSomebody()
    {
        var playing = _clients.Where(static client => client.IsPlaying).ToArray();
        if (playing.Length > 0)
            playing[_random.Next(playing.Length)].Drop(TimeSpan.FromSeconds(_random.Next(1, 60)));
    }
}
