using System.Buffers.Binary;
using System.Diagnostics;
using Thornmaw.Lockstep;
using Thornmaw.Services;

namespace Thornmaw.Benchmarks.Services;

/// <summary>Plays an empty match and notes how long its messages are on the way, less what the server held them back on purpose.</summary>
internal sealed class LoadPlayer : ISessionHost, ICommunicator
{
    private const int Stamps = 4096;

    private readonly ICommunicator _line;
    private readonly (int Stamp, long Time)[] _sent = new (int, long)[Stamps];
    private readonly int _seats;
    private readonly byte[] _input;
    private bool _isWarm;

    /// <param name="hand">Writes the next input; without one it is noise.</param>
    public LoadPlayer(RelayClient relay, int inputBytes = 40, Action<byte[]>? hand = null)
    {
        (_line, _seats, _input, Hand) = (relay.Match!.Inputs, relay.Match.Actors.Length, new byte[inputBytes], hand ?? Random.Shared.NextBytes);
        Session = new Session(new SessionSettings { InputDelay = 3 }, this, this, new SessionConfig
        {
            Mode = GameMode.Multiplayer,
            Actors = relay.Match.Actors,
            LocalActor = relay.LocalPlayer.ActorNumber,
        });
    }

    public Session Session { get; }

    public Action<byte[]> Hand { get; set; }

    /// <summary>Milliseconds.</summary>
    public List<double> Delays { get; } = [];

    /// <summary>Claims to have received nothing yet, and that messages take no time.</summary>
    public bool IsDeaf { get; set; }

    public long ReceivedBytes { get; private set; }

    public void Update(bool isWarm)
    {
        _isWarm = isWarm;
        Session.Update();
    }

    public void Send(ReadOnlySpan<byte> message)
    {
        var stamp = BinaryPrimitives.ReadInt32LittleEndian(message);
        _sent[stamp & (Stamps - 1)] = (stamp, Stopwatch.GetTimestamp());
        if (!IsDeaf)
        {
            _line.Send(message);
            return;
        }
        // In a message, the round trip, the first missing piece and the later pieces that have arrived follow the time.
        byte[] lie = [.. message];
        BinaryPrimitives.WriteInt16LittleEndian(lie.AsSpan(4), -1);
        lie.AsSpan(6, 12).Clear();
        _line.Send(lie);
    }

    public bool TryReceive(out ReadOnlySpan<byte> message)
    {
        if (!_line.TryReceive(out message))
            return false;
        ReceivedBytes += message.Length;
        var (echo, held) = (BinaryPrimitives.ReadInt32LittleEndian(message), BinaryPrimitives.ReadInt16LittleEndian(message[4..]));
        var (stamp, time) = _sent[echo & (Stamps - 1)];
        if (_isWarm && stamp == echo)
            Delays.Add(Math.Max(0, Stopwatch.GetElapsedTime(time).TotalMilliseconds - held / 10.0));
        return true;
    }

    public ReadOnlySpan<byte> OnLocalInput(int player, out InputFlags flags)
    {
        flags = InputFlags.Repeatable;
        Hand(_input);
        return _input;
    }

    public FrameBase CreateFrame() => new EmptyFrame(_seats);
    public void AssignSession(Session session) { }
    public void OnGameStart(FrameBase frame) { }
    public void OnSimulate(FrameBase frame) { }
    public void OnSimulateFinished(FrameBase frame) { }
    public void OnUpdateDone() { }
    public void OnChecksumError(ChecksumError error, IReadOnlyList<FrameBase> frames) { }
    public void OnGameEnded() { }
    public void OnDestroy() { }

    private sealed class EmptyFrame(int seats) : FrameBase(64, 64, seats);
}
