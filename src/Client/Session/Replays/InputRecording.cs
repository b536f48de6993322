using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>What every seat did in every tick of a match.</summary>
public sealed class InputRecording
{
    private readonly List<byte[]?>[] _seats = [.. Enumerable.Range(0, Globals.inputSize).Select(_ => new List<byte[]?>())];

    /// <summary>For each seat the encoded input of each tick; null where there was none.</summary>
    public IReadOnlyList<IReadOnlyList<byte[]?>> Seats => _seats;

    /// <summary>Takes down the inputs of the tick after the last one recorded.</summary>
    public void Record(Frame frame)
    {
        for (var seat = 0; seat < frame.RuntimeConfig.MaxPlayers; seat++)
        {
            var ticks = _seats[seat];
            while (ticks.Count < frame.Number)
                ticks.Add(null);
            var input = frame.GetRawInput(seat);
            // Most ticks are like the one before them and share its bytes: a long match would take a hundred megabytes.
            var last = ticks.Count > 0 ? ticks[^1] : null;
            ticks.Add(input.IsEmpty ? null : input.SequenceEqual(last) ? last : input.ToArray());
        }
    }
}
