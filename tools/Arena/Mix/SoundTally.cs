using Thornmaw.Engine;

namespace Thornmaw.Arena;

/// <summary>What each sound adds to a recording, and how often it breaks off with a click.</summary>
internal sealed class SoundTally
{
    private const int Listed = 15;

    private readonly Dictionary<(AudioSource, AudioClip Clip), Track> _tracks = [];
    private readonly Dictionary<string, Sum> _sums = [];

    /// <summary>Takes what a sound adds to the block; <see cref="EndBlock"/> follows when all have been taken.</summary>
    public void Add(AudioSource source, AudioClip clip, ReadOnlySpan<float> stereo)
    {
        if (!_tracks.TryGetValue((source, clip), out var track))
            _tracks[(source, clip)] = track = new(stereo.Length / 2);
        track.Add(stereo);
    }

    public void EndBlock()
    {
        foreach (var (key, track) in _tracks)
        {
            if (!_sums.TryGetValue(key.Clip.Name, out var sum))
                _sums[key.Clip.Name] = sum = new();
            if (!track.EndBlock(sum))
                _tracks.Remove(key);
        }
    }

    /// <summary>Counts from now on; what is playing goes on.</summary>
    public void Restart() => _sums.Clear();

    /// <summary>Names the sounds that add most, and all that click.</summary>
    public void Print()
    {
        var whole = _sums.Values.Sum(static sum => sum.Energy);
        Console.WriteLine($"{"",-20}  times   energy   bass   clicks");
        foreach (var (place, (name, sum)) in _sums.OrderByDescending(static entry => entry.Value.Energy).Index())
        {
            if (place < Listed || sum.Clicks > 0)
                Console.WriteLine($"{name,-20} {sum.Times,6} {100 * sum.Energy / whole,6:0.0} % {100 * sum.Bass / sum.Energy,4:0} % {sum.Clicks,8}");
        }
        Console.WriteLine($"{"clicks",-20} {_sums.Values.Sum(static sum => sum.Clicks),6}");
    }

    private sealed class Sum
    {
        public int Times, Clicks;
        public double Energy, Bass;
    }

    /// <summary>One clip on one source.</summary>
    private sealed class Track(int length)
    {
        /// <summary>Smaller jumps can't be heard.</summary>
        private const float AudibleJump = 0.01f;

        private readonly float[] _block = new float[length];
        private readonly Filter[] _bass = Filter.Bass();
        private float _last, _largestStep;
        private bool _hasBegun;

        public void Add(ReadOnlySpan<float> stereo)
        {
            for (var i = 0; i < _block.Length; i++)
                _block[i] += (stereo[i * 2] + stereo[i * 2 + 1]) / 2;
        }

        /// <summary>False when the sound is over.</summary>
        public bool EndBlock(Sum sum)
        {
            var end = Array.FindLastIndex(_block, static sample => sample != 0) + 1;
            var largestStep = 0f;
            for (var i = 0; i < end; i++)
            {
                if (i > 0)
                    largestStep = MathF.Max(largestStep, MathF.Abs(_block[i] - _block[i - 1]));
                var bass = Filter.Run(_bass, _block[i]);
                sum.Energy += _block[i] * _block[i];
                sum.Bass += bass * bass;
            }
            // A click is a jump from one block to the next, or into silence, that the sound doesn't make by itself.
            var click = MathF.Max(AudibleJump, 2 * MathF.Max(largestStep, _largestStep));
            if (MathF.Abs(_block[0] - _last) > click || end > 0 && end < length && MathF.Abs(_block[end - 1]) > click)
                sum.Clicks++;
            if (end > 0 && !_hasBegun)
                sum.Times++;
            (_last, _largestStep, _hasBegun) = (_block[^1], largestStep, end > 0);
            Array.Clear(_block);
            return end > 0;
        }
    }
}
