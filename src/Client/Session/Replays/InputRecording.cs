using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>The input of every seat in every tick of a match.</summary>
public sealed class InputRecording
{
    private readonly List<byte[]?>[] _seats = [.. Enumerable.Range(0, Globals.inputSize).Select(_ => new List<byte[]?>())];

    /// <summary>For each seat the encoded input of each tick; null where there was none.</summary>
    public IReadOnlyList<IReadOnlyList<byte[]?>> Seats => _seats;

    /// <summary>Records the inputs of a tick, which must be later than the last one recorded.</summary>
    public void Record(Frame frame)
    {
        for (var seat = 0; seat < frame.RuntimeConfig.MaxPlayers; seat++)
        {
            var ticks = _seats[seat];
            while (ticks.Count < frame.Number)
                ticks.Add(null);
            var input = frame.GetRawInput(seat);
            // Most inputs equal the previous one and share its array. Otherwise a long match would take a hundred megabytes.
            var last = ticks.Count > 0 ? ticks[^1] : null;
            ticks.Add(input.IsEmpty ? null : input.SequenceEqual(last) ? last : input.ToArray());
        }
    }
}
