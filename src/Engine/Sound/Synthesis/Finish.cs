namespace Thornmaw.Engine;

/// <summary>Effects on a whole sound, after its layers are mixed: saturation, echo, room.</summary>
internal sealed class Finish
{
    private static readonly int[] Combs = [1557, 1617, 1491, 1422];
    private static readonly int[] Diffusers = [225, 556];

    private readonly float _volume, _drive, _echo, _echoTime, _room;

    public Finish(Settings settings)
    {
        _volume = settings.Number("volume", 0);
        _drive = settings.Number("drive", 0);
        _echo = Math.Clamp(settings.Number("echo", 0), 0, 0.9f);
        _echoTime = Math.Clamp(settings.Number("every", 0.2f), 0.01f, 2);
        _room = Math.Clamp(settings.Number("room", 0), 0, 1);
        settings.End();
    }

    /// <summary>Seconds that the sound goes on after its layers have ended.</summary>
    public float Tail => (_echo > 0 ? _echoTime * 4 : 0) + _room * 1.2f;

    /// <summary>With <paramref name="loop"/> echo and room run on from the end into the start.</summary>
    public void Apply(float[] stereo, bool loop = false)
    {
        if (_drive > 0)
            for (var i = 0; i < stereo.Length; i++)
                stereo[i] = MathF.Tanh(stereo[i] * (1 + _drive)) / MathF.Tanh(1 + _drive);
        if (_echo > 0)
            AddEcho(stereo, loop);
        if (_room > 0)
            AddRoom(stereo, loop);
        SetVolume(stereo);
    }

    // Scales the sound so that its loudest moment has the given volume. Without one, the sound is changed only if it is too loud.
    private void SetVolume(float[] stereo)
    {
        var peak = 0f;
        foreach (var sample in stereo)
            peak = MathF.Max(peak, MathF.Abs(sample));
        if (peak == 0 || (_volume == 0 && peak <= 1))
            return;
        var gain = (_volume == 0 ? 1 : _volume) / peak;
        for (var i = 0; i < stereo.Length; i++)
            stereo[i] *= gain;
    }

    private void AddEcho(float[] stereo, bool loop)
    {
        var delay = (int)(_echoTime * AudioClip.SampleRate) * 2;
        for (var pass = 0; pass < (loop ? 2 : 1); pass++)
            for (var i = 0; i < stereo.Length; i++)
            {
                // Each repeat changes sides.
                var from = i - delay ^ 1;
                if (from < 0 && pass == 0)
                    continue;
                if (pass == 1 && i >= delay)
                    break;
                stereo[i] += stereo[(from + stereo.Length) % stereo.Length] * _echo * 0.7f;
            }
    }

    private void AddRoom(float[] stereo, bool loop)
    {
        var moments = stereo.Length / 2;
        var wet = new float[stereo.Length];
        for (var side = 0; side < 2; side++)
        {
            foreach (var size in Combs)
            {
                var line = new float[size + side * 23];
                float dull = 0;
                for (var i = 0; i < moments * (loop ? 2 : 1); i++)
                {
                    ref var slot = ref line[i % line.Length];
                    dull += (slot - dull) * 0.6f;
                    if (!loop || i >= moments)
                        wet[i % moments * 2 + side] += slot * 0.25f;
                    slot = stereo[i % moments * 2 + side] + dull * (0.7f + _room * 0.2f);
                }
            }
            foreach (var size in Diffusers)
            {
                var line = new float[size + side * 23];
                for (var i = 0; i < moments; i++)
                {
                    ref var slot = ref line[i % line.Length];
                    ref var sample = ref wet[i * 2 + side];
                    var passed = slot - sample * 0.5f;
                    slot = sample + passed * 0.5f;
                    sample = passed;
                }
            }
        }
        for (var i = 0; i < stereo.Length; i++)
            stereo[i] += wet[i] * _room * 0.5f;
    }
}
