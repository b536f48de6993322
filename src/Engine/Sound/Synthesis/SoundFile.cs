namespace Thornmaw.Engine;

/// <summary>
/// Reads a sound that is written down as text. Each line adds a layer (sine, triangle, saw, square or noise, with its
/// settings); a line "finish" treats the whole; "repeat TIMES every SECONDS" plays all layers again, a little changed.
/// </summary>
public static class SoundFile
{
    public static AudioClip Read(string name, string text)
    {
        var (layers, finish, repeats, gap) = Parse(name, text);
        var length = layers.Max(layer => layer.Length) + gap * (repeats - 1) + finish.Tail;
        var samples = new float[(int)(length * AudioClip.SampleRate) * 2];
        var chance = new Chance((uint)text.Length);
        for (var i = 0; i < repeats; i++)
            foreach (var layer in layers)
                layer.AddTo(samples, i * gap, i == 0 ? 1 : 0.75f + chance.Next() * 0.3f, chance);
        finish.Apply(samples);
        return new AudioClip(name, Trim(samples));
    }

    internal static Layer? TryReadLayer(string file, int line, string[] words) =>
        Enum.TryParse<Wave>(words[0], ignoreCase: true, out var wave) && !char.IsDigit(words[0][0])
            ? new Layer(wave, new Settings(file, line, words, 1))
            : null;

    private static (List<Layer> Layers, Finish Finish, int Repeats, float Gap) Parse(string name, string text)
    {
        var layers = new List<Layer>();
        var finish = new Finish(new Settings(name, 0, [], 0));
        var (repeats, gap) = (1, 0f);
        foreach (var (line, words) in TextLines.Of(text))
        {
            if (TryReadLayer(name, line, words) is { } layer)
                layers.Add(layer);
            else if (words[0] == "finish")
                finish = new Finish(new Settings(name, line, words, 1));
            else if (words[0] == "repeat")
            {
                var settings = new Settings(name, line, words, 0);
                repeats = (int)Math.Clamp(settings.Number("repeat", 1), 1, 64);
                gap = Math.Clamp(settings.Number("every", 0.1f), 0.001f, 5);
                settings.End();
            }
            else
                throw new SoundFileException(name, line, $"'{words[0]}' is neither a wave (sine, triangle, saw, square, noise) nor finish or repeat.");
        }
        return layers.Count > 0 ? (layers, finish, repeats, gap) : throw new SoundFileException(name, 1, "There is no layer in it.");
    }

    // Silence at the end would only keep voices busy.
    private static float[] Trim(float[] samples)
    {
        var end = samples.Length;
        while (end > 2 && MathF.Abs(samples[end - 1]) < 0.0005f)
            end--;
        return samples[..((end + 1) & ~1)];
    }
}
