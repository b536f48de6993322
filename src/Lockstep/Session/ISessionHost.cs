namespace Thornmaw.Lockstep;

/// <summary>The game that a session runs: it makes frames, gives the local input and simulates ticks.</summary>
public interface ISessionHost
{
    /// <summary>Makes memory for one frame. All frames have to start equal.</summary>
    FrameBase CreateFrame();

    void AssignSession(Session session);

    /// <summary>Called once, with the frame that the match starts from; what is done to it is the state of tick 0.</summary>
    void OnGameStart(FrameBase frame);

    /// <summary>Called once for every new tick. The bytes are read before the next call.</summary>
    ReadOnlySpan<byte> OnLocalInput(int player, out InputFlags flags);

    /// <summary>Advances the frame by one tick; its number, flags and inputs are set.</summary>
    void OnSimulate(FrameBase frame);

    /// <summary>
    /// Called after each simulated tick. A tick may come several times as predicted; it comes exactly once as verified.
    /// </summary>
    void OnSimulateFinished(FrameBase frame);

    /// <summary>Called at the end of every update of the session.</summary>
    void OnUpdateDone();

    /// <summary>The machines of the match no longer agree. The frames are this machine's own, if possible of that tick.</summary>
    void OnChecksumError(ChecksumError error, IReadOnlyList<FrameBase> frames);

    void OnGameEnded();
    void OnDestroy();
}

/// <summary>The tick at which the states differed, and what each player had.</summary>
public sealed record ChecksumError(int Tick, IReadOnlyList<PlayerChecksum> Checksums);

public readonly record struct PlayerChecksum(byte Player, ulong Checksum);

/// <summary>The recorded input of a match, tick by tick.</summary>
public interface IReplayProvider
{
    /// <summary>No recorded input is left. The session asks this before anything else.</summary>
    bool Finished { get; }

    bool HasAllInputForFrame(int frame, int playerCount);
    (byte[]? Bytes, InputFlags Flags) GetInputForFrame(int frame, int player);
    void FrameIsDone(int frame);
}

/// <summary>
/// The way to the session server. Messages may be lost, doubled and overtake each other; the session copes with all of
/// that.
/// </summary>
public interface ICommunicator
{
    void Send(ReadOnlySpan<byte> message);

    /// <summary>The next message that has arrived; it stays readable until the next call.</summary>
    bool TryReceive(out ReadOnlySpan<byte> message);
}
