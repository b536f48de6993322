using System.Globalization;

namespace Thornmaw.Engine;

/// <summary>Instruments, patterns and their order, gathered line by line and then played into a clip.</summary>
internal sealed class Song(string file)
{
    private const int TailSeconds = 4;

    private readonly Dictionary<string, List<Layer>> _instruments = [];
    private readonly Dictionary<string, Pattern> _patterns = [];
    private readonly List<Pattern> _order = [];
    private List<Layer>? _instrument;
    private Pattern? _pattern;
    private Finish _finish = new(new Settings(file, 0, [], 0));
    private float _tempo = 100;
    private bool _loops = true;

    public List<string> LongTracks { get; } = [];

    public void Add(int line, string[] words)
    {
        if (_instrument is not null && SoundFile.TryReadLayer(file, line, words) is { } layer)
        {
            _instrument.Add(layer);
            return;
        }
        switch (words[0])
        {
            case "tempo":
                _tempo = Math.Clamp(new Settings(file, line, words, 0).Number("tempo", 100), 20, 400);
                break;
            case "instrument" when words.Length == 2:
                _instruments[words[1]] = _instrument = [];
                break;
            case "pattern" when words.Length == 3 && int.TryParse(words[2], out var steps) && steps is > 0 and <= 1024:
                _patterns[words[1]] = _pattern = new Pattern(steps);
                _instrument = null;
                break;
            case "play" or "once":
                _loops = words[0] == "play";
                foreach (var part in words[1..])
                    _order.Add(_patterns.GetValueOrDefault(part) ?? throw Fault(line, $"There is no pattern '{part}' above."));
                break;
            case "finish":
                _finish = new Finish(new Settings(file, line, words, 1));
                break;
            case var track when _pattern is not null && _instruments.TryGetValue(track, out var instrument):
                AddTrack(line, words[1..], instrument);
                break;
            default:
                throw Fault(line, $"'{words[0]}' is no instrument, or the line is not complete.");
        }
    }

    public AudioClip ToClip()
    {
        if (_order.Count == 0)
            throw Fault(1, "There is no line 'play' with patterns in it.");
        var step = 60.0 / _tempo / 4;
        var seconds = _order.Sum(pattern => pattern.Steps) * step + (_loops ? 0 : TailSeconds);
        var moments = (int)(seconds * AudioClip.SampleRate);
        return new AudioClip(file, moments, () => Render(moments, step));
    }

    private float[] Render(int moments, double step)
    {
        var chance = new Chance(7);
        // Notes that ring over the end go on at the start.
        var buffer = new float[(moments + TailSeconds * AudioClip.SampleRate) * 2];
        double start = 0;
        foreach (var pattern in _order)
        {
            foreach (var note in pattern.Notes)
                foreach (var layer in note.Instrument)
                    layer.AddTo(buffer, start + note.Step * step, note.Volume, chance, note.Pitch, (float)(note.Length * step * 0.9));
            start += pattern.Steps * step;
        }
        var samples = buffer[..(moments * 2)];
        if (_loops)
            for (var i = moments * 2; i < buffer.Length; i++)
                samples[i % samples.Length] += buffer[i];
        _finish.Apply(samples, _loops);
        return samples;
    }

    private void AddTrack(int line, string[] steps, List<Layer> instrument)
    {
        var bars = steps.Where(step => step != "|").ToArray();
        if (bars.Length == 0)
            throw Fault(line, "The track has no notes.");
        if (bars.Length > _pattern!.Steps)
            LongTracks.Add(Fault(line, $"The track has {bars.Length} steps, but its pattern only {_pattern.Steps}.").Message);
        for (var i = 0; i < _pattern.Steps; i++)
        {
            var text = bars[i % bars.Length];
            if (text is "." or "-")
                continue;
            var length = 1;
            while (i + length < _pattern.Steps && bars[(i + length) % bars.Length] == "-")
                length++;
            var volume = text.EndsWith('!') ? 1.35f : text.EndsWith('?') ? 0.55f : 1;
            foreach (var note in text.TrimEnd('!', '?').Split('+'))
                _pattern.Notes.Add(new Note(instrument, i, length, note == "x" ? null : Hertz(line, note), volume));
        }
    }

    private float Hertz(int line, string note)
    {
        var key = note.Length < 2 ? -1 : "C.D.EF.G.A.B".IndexOf(note[0]);
        var sharp = note.Length > 2 && note[1] == '#' ? 1 : note.Length > 2 && note[1] == 'b' ? -1 : 0;
        if (key < 0 || note[0] == '.' || !int.TryParse(note.AsSpan(sharp == 0 ? 1 : 2), NumberStyles.None, CultureInfo.InvariantCulture, out var octave))
            throw Fault(line, $"'{note}' is no note. Write notes like C3, F#2 or Bb4, x for a drum, . for a rest, - to hold on.");
        return 440 * MathF.Pow(2, (key + sharp - 9) / 12f + octave - 4);
    }

    private SoundFileException Fault(int line, string problem) => new(file, line, problem);

    private sealed record Pattern(int Steps)
    {
        public List<Note> Notes { get; } = [];
    }

    private sealed record Note(List<Layer> Instrument, int Step, int Length, float? Pitch, float Volume);
}
