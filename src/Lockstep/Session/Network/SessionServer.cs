namespace Thornmaw.Lockstep;

/// <summary>Hands a message to a member of the relay room.</summary>
public delegate void SendToActor(int actor, ReadOnlySpan<byte> message);

/// <summary>How patient a session server is.</summary>
public sealed class SessionServerSettings
{
    public int TicksPerSecond { get; init; } = 60;

    /// <summary>How long the first tick waits for players that haven't opened the session yet.</summary>
    public TimeSpan StartWait { get; init; } = TimeSpan.FromSeconds(5);

    /// <summary>How long a tick waits for a late input before it is closed without.</summary>
    public TimeSpan LateInputTimeout { get; init; } = TimeSpan.FromMilliseconds(100);

    /// <summary>The others don't wait for a player who has sent nothing new for this long.</summary>
    public TimeSpan SilentAfter { get; init; } = TimeSpan.FromSeconds(1);

    public TimeProvider Time { get; init; } = TimeProvider.System;

    internal long TickLength => TimeSpan.TicksPerSecond / TicksPerSecond;
}

/// <summary>
/// Decides what the players of one match did in each tick. It closes the ticks one after the other, sends everybody the
/// same inputs, keeps them all for machines that join later, and compares the checksums that the machines send.
/// </summary>
public sealed class SessionServer
{
    /// <summary>How many ticks before its time a tick may be closed, if all its inputs are here.</summary>
    private const int MaxEarly = 2;

    /// <summary>After a longer pause of the server itself, such as a laptop's sleep, the match goes on where it was.</summary>
    private static readonly long LongestPause = TimeSpan.TicksPerSecond * 2;

    private readonly SessionServerSettings _settings;
    private readonly SendToActor _send;
    private readonly int[] _actors;
    private readonly SortedList<int, SessionPeer> _peers = [];

    /// <summary>The last machine of each player, by player index; the last spectator has -1.</summary>
    private readonly Dictionary<int, SessionPeer> _latestPeers = [];

    private readonly InputLog _log;
    private readonly InputSet _closing;
    private readonly ChecksumTable _checksums;
    private readonly byte[] _message;

    private readonly long _opened;
    private long _firstHeard = -1;
    private long _started = -1;
    private long _lastSent = -1;
    private long _lastLook;

    /// <param name="actors">For each player index the member that plays it; 0 or less for bots. It never changes.</param>
    public SessionServer(IReadOnlyList<int> actors, SendToActor send, SessionServerSettings settings)
    {
        (_actors, _send, _settings) = ([.. actors], send, settings);
        _log = new(_actors.Length);
        _closing = new(_actors.Length);
        _checksums = new(_actors.Length);
        _message = new byte[2048 + InputCodec.MaxLength(_actors.Length)];
        _opened = settings.Time.GetTimestamp();
    }

    /// <summary>The newest tick that is decided.</summary>
    public int LastTick => _log.LastTick;

    private long Now => _settings.Time.GetElapsedTime(_opened).Ticks;

    public void Receive(int actor, ReadOnlySpan<byte> message)
    {
        if (!_peers.TryGetValue(actor, out var peer))
        {
            // Bots are listed with 0 or less, so a sender with such a number must not be taken for one of them.
            var player = actor > 0 ? Array.IndexOf(_actors, actor) : -1;
            _peers[actor] = _latestPeers[player] = peer = new(player, _log, _latestPeers.GetValueOrDefault(player));
            if (_firstHeard < 0)
                _firstHeard = Now;
        }
        peer.Receive(message, Now, LastTick, _checksums);
    }

    /// <summary>The member left the room: its player does nothing from the next tick on, unless it comes back.</summary>
    public void Leave(int actor) => _peers.Remove(actor);

    /// <summary>Gives a reader in this process the confirmed inputs that it lacks, as far as it has room for them.</summary>
    public void CopyConfirmedTo(ConfirmedInputs reader)
    {
        var end = int.Min(_log.OpenPiece + 1, reader.MissingPiece + ConfirmedInputs.Window);
        for (var index = reader.MissingPiece; index < end; index++)
        {
            if (_log[index] is { Ticks: > 0 } piece)
                reader.Store(index, index < _log.OpenPiece, piece.FirstTick, piece.Ticks, piece.Bytes.Span);
        }
    }

    /// <summary>Closes and sends the ticks that are due. Call it at least once a tick; more often means less delay.</summary>
    public void Update()
    {
        var now = Now;
        if (_started >= 0 && now - _lastLook > LongestPause)
            _started += now - _lastLook;
        if (_started < 0 && _firstHeard >= 0 && (AllOpened() || now - _firstHeard >= _settings.StartWait.Ticks))
            _started = now;
        var hasNews = false;
        if (_started >= 0)
        {
            while (TryCloseNext(now))
                hasNews = true;
            _checksums.Compare(now, CountLive(now));
        }
        _lastLook = now;
        // Ticks close a little unevenly: repeating the messages after just one would send most of them twice.
        if (!hasNews && _lastSent >= 0 && now - _lastSent < _settings.TickLength * 2)
            return;
        _lastSent = now;
        for (var i = 0; i < _peers.Count; i++)
            Send(_peers.GetKeyAtIndex(i), _peers.GetValueAtIndex(i), now);
    }

    private bool AllOpened()
    {
        foreach (var actor in _actors)
        {
            if (actor > 0 && !_peers.ContainsKey(actor))
                return false;
        }
        return true;
    }

    private bool TryCloseNext(long now)
    {
        var tick = LastTick + 1;
        var due = _started + tick * _settings.TickLength;
        if (now < due - _settings.TickLength * MaxEarly)
            return false;
        _closing.Clear();
        var (isComplete, isExpected) = (false, false);
        for (var i = 0; i < _peers.Count; i++)
        {
            var peer = _peers.GetValueAtIndex(i);
            if (peer.Player < 0)
                continue;
            if (peer.Inputs.Has(tick))
            {
                _closing.Set(peer.Player, peer.Inputs[tick][0], peer.Inputs[tick].Flags(0));
                isComplete = true;
                continue;
            }
            // A player whose input is missing has time until the tick is due, and a little more if it seems to be on its way.
            if (now < due)
                return false;
            if (now >= due + _settings.LateInputTimeout.Ticks || !peer.IsExpected(tick, now, _settings.SilentAfter.Ticks))
                continue;
            peer.NoteDelay(now - long.Max(due, _lastLook), now);
            isExpected = true;
        }
        if (now < due ? !isComplete : isExpected)
            return false;
        _log.Append(_closing);
        return true;
    }

    private int CountLive(long now)
    {
        var live = 0;
        for (var i = 0; i < _peers.Count; i++)
            live += _peers.GetValueAtIndex(i) is { Player: >= 0 } peer && now - peer.LastNewInput < _settings.SilentAfter.Ticks ? 1 : 0;
        return live;
    }

    /// <summary>Sends the pieces that the member hasn't confirmed yet, as many as may be on their way at a time.</summary>
    private void Send(int actor, SessionPeer peer, long now)
    {
        if (!peer.IsDue(now))
            return;
        var open = _log.OpenPiece;
        var sent = false;
        for (var index = peer.MissingPiece; index <= open && index < peer.MissingPiece + ConfirmedInputs.Window; index++)
        {
            if (_log[index].Ticks == 0 || !peer.Wants(index, now))
                continue;
            Send(actor, peer, index, now);
            sent = true;
        }
        if (!sent)
            Send(actor, peer, -1, now);
    }

    private void Send(int actor, SessionPeer peer, int index, long now)
    {
        var writer = new WireWriter(_message);
        peer.WriteEcho(ref writer, now);
        writer.Int(_started < 0 ? -1 : (int)((now - _started) * 256 / _settings.TickLength));
        _checksums.Write(ref writer, peer.SeenError);
        writer.Int(index);
        if (index >= 0)
        {
            var piece = _log[index];
            writer.Byte(index < _log.OpenPiece ? 1 : 0);
            writer.Int(piece.FirstTick);
            writer.Byte(piece.Ticks);
            writer.Bytes(piece.Bytes.Span);
        }
        _send(actor, writer.Written);
    }
}
