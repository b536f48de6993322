using System.Globalization;

namespace Thornmaw.Engine;

/// <summary>One line of a sound or music file: words that each take the value or the range "from&gt;to" behind them.</summary>
internal sealed class Settings
{
    private readonly string _file;
    private readonly int _line;
    private readonly Dictionary<string, string> _values = [];
    private readonly List<string> _known = [];

    /// <summary>Takes the words after the first <paramref name="skip"/>.</summary>
    public Settings(string file, int line, string[] words, int skip)
    {
        (_file, _line) = (file, line);
        for (var i = skip; i < words.Length; i += 2)
        {
            if (i + 1 >= words.Length)
                throw Fault($"'{words[i]}' has no value.");
            if (!_values.TryAdd(words[i], words[i + 1]))
                throw Fault($"'{words[i]}' is given twice.");
        }
    }

    public float Number(string name, float fallback) => Take(name) is { } text ? Parse(name, text) : fallback;

    public (float From, float To) Range(string name, float fallback)
    {
        if (Take(name) is not { } text)
            return (fallback, fallback);
        var arrow = text.IndexOf('>');
        if (arrow < 0)
        {
            var value = Parse(name, text);
            return (value, value);
        }
        return (Parse(name, text[..arrow]), Parse(name, text[(arrow + 1)..]));
    }

    /// <summary>Every word must have been asked for: an unknown one is a typing mistake.</summary>
    public void End()
    {
        foreach (var name in _values.Keys)
            throw Fault($"Nothing here is called '{name}'; there are {string.Join(", ", _known)}.");
    }

    public SoundFileException Fault(string problem) => new(_file, _line, problem);

    private string? Take(string name)
    {
        _known.Add(name);
        return _values.Remove(name, out var text) ? text : null;
    }

    private float Parse(string name, string text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var value) && float.IsFinite(value)
            ? value
            : throw Fault($"'{name}' needs a number, not '{text}'.");
}
