using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>What every seat did in every tick of a match.</summary>
public sealed class InputRecording
{
    private readonly List<byte[]?>[] _seats = [.. Enumerable.Range(0, Globals.inputSize).Select(_ => new List<byte[]?>())];
    private readonly byte[] _written = new byte[Input.WireSize];

    /// <summary>For each seat the encoded input of each tick; null where nothing was recorded.</summary>
    public IReadOnlyList<IReadOnlyList<byte[]?>> Seats => _seats;

    public void Record(int seat, in Input input, int tick)
    {
        var ticks = _seats[seat];
        while (ticks.Count < tick)
            ticks.Add(null);
        Input.Write(_written, input);
        // Most ticks are like the one before them and share its bytes: a long match would take a hundred megabytes.
        var last = tick > 0 ? ticks[tick - 1] : null;
        var bytes = last != null && last.AsSpan().SequenceEqual(_written) ? last : _written.ToArray();
        if (ticks.Count == tick)
            ticks.Add(bytes);
        else
            ticks[tick] = bytes;
    }
}
