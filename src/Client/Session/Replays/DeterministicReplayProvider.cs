using Thornmaw.Lockstep;

namespace Thornmaw.Client;

/// <summary>Feeds recorded input to a session, tick by tick.</summary>
/// <param name="seats">For each seat the encoded input of each tick, from tick 0; null is the empty input.</param>
/// <param name="ownSeat">The seat of the player who saved the replay; −1 for a spectator.</param>
public sealed class DeterministicReplayProvider(IReadOnlyList<IReadOnlyList<byte[]?>> seats, int ownSeat = -1) : IReplayProvider
{
    private readonly int _frames = seats.Count > 0 ? seats[0].Count : 0;
    private int _next;

    public int OwnSeat => ownSeat;

    public bool Finished => _next >= _frames;

    public bool HasAllInputForFrame(int frame, int playerCount)
    {
        _next = int.Max(_next, frame);
        return _next == frame && !Finished && playerCount <= seats.Count;
    }

    public (byte[]? Bytes, InputFlags Flags) GetInputForFrame(int frame, int player)
    {
        if (frame == _next)
            return (frame < seats[player].Count ? seats[player][frame] : null, InputFlags.Repeatable);
        SimulationLog.Error($"Simulation requested input for frame {frame} for replay held frame {_next} as next");
        return default;
    }

    public void FrameIsDone(int frame)
    {
        if (frame == _next)
            _next++;
        else
            SimulationLog.Error($"Simulation finished replay frame {frame} but replay expected frame {_next}");
    }
}
