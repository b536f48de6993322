using Thornmaw.Lockstep;

namespace Thornmaw.Services.Tests;

/// <summary>The smallest match: each tick adds every seat's input to one sum.</summary>
internal sealed unsafe class CountingGame : ISessionHost
{
    private readonly Session _session;
    private readonly byte[] _input = new byte[1];
    private readonly Dictionary<int, long> _states = [];
    private readonly int _actor;

    public CountingGame(RelayMatch match, int actor, TimeProvider? time = null)
    {
        _actor = actor;
        _session = new Session(new SessionSettings { Time = time ?? TimeProvider.System }, this, match.Inputs, new SessionConfig
        {
            Mode = GameMode.Multiplayer,
            Actors = match.Actors,
            LocalActor = actor,
        });
    }

    /// <summary>The newest tick that is decided.</summary>
    public int Verified { get; private set; }

    public long StateAt(int tick) => _states[tick];

    public void Update() => _session.Update();

    public FrameBase CreateFrame() => new CountingFrame(players: 3);

    public ReadOnlySpan<byte> OnLocalInput(int player, out InputFlags flags)
    {
        flags = InputFlags.Repeatable;
        _input[0] = (byte)(_actor * 3 + Verified % 5);
        return _input;
    }

    public void OnSimulate(FrameBase frame)
    {
        for (var player = 0; player < 3; player++)
            foreach (var value in frame.GetRawInput(player))
                ((CountingFrame)frame).Sum += value * (player + 1);
    }

    public void OnSimulateFinished(FrameBase frame)
    {
        if (!frame.IsVerified)
            return;
        Verified = frame.Number;
        _states.Add(frame.Number, ((CountingFrame)frame).Sum);
    }

    public void AssignSession(Session session) { }
    public void OnGameStart(FrameBase frame) { }
    public void OnUpdateDone() { }
    public void OnChecksumError(ChecksumError error, IReadOnlyList<FrameBase> frames) =>
        throw new InvalidOperationException($"The machines differ in tick {error.Tick}.");
    public void OnGameEnded() { }
    public void OnDestroy() { }

    private sealed class CountingFrame(int players) : FrameBase(8, 8, players)
    {
        public ref long Sum => ref *(long*)GlobalsBlock;
    }
}
