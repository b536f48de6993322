using System.Globalization;
using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// Reads a text file of words, one statement a line; "#" before a space begins a remark. Every complaint names
/// file and line.
/// </summary>
internal sealed class LineReader(string text, string file)
{
    private readonly string[] _lines = text.Split('\n');
    private string[] _words = [];
    private int _word;
    private int _line;

    public bool AtLineEnd => _word >= _words.Length;

    /// <summary>The next word, without taking it; empty at the end of the line.</summary>
    public string Peek => AtLineEnd ? "" : _words[_word];

    /// <summary>The line starts with blanks: it belongs to the one above.</summary>
    public bool IsIndented { get; private set; }

    /// <summary>File and line.</summary>
    public string Place => $"{file} line {_line}";

    /// <summary>Moves to the next line that isn't blank or only a comment; false at the end of the file.</summary>
    public bool NextLine()
    {
        if (_line > 0 && !AtLineEnd)
            throw Mistake($"'{Peek}' is not understood here");
        while (_line < _lines.Length)
        {
            var line = _lines[_line++];
            IsIndented = line.Length > 0 && char.IsWhiteSpace(line[0]);
            _words = line.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
            // A colour begins with the same sign, but no blank follows it.
            var remark = Array.FindIndex(_words, static word => word is "#" || word.StartsWith("##", StringComparison.Ordinal));
            if (remark >= 0)
                _words = _words[..remark];
            _word = 0;
            if (_words.Length > 0)
                return true;
        }
        return false;
    }

    /// <summary>Takes the next word when it is this one.</summary>
    public bool Take(string word)
    {
        if (Peek != word)
            return false;
        _word++;
        return true;
    }

    public string Word(string what)
    {
        if (AtLineEnd)
            throw Mistake($"{what} is missing at the end of the line");
        return _words[_word++];
    }

    public bool IsNumber => Read(Peek, out _);

    public float Number(string what)
    {
        var word = Word(what);
        return Read(word, out var number) ? number : throw Mistake($"{what} should be a number, not '{word}'");
    }

    public float NumberOr(float fallback) => IsNumber ? Number("") : fallback;

    public Vector3 Vector(string what) => new(Number(what + " (x)"), Number(what + " (y)"), Number(what + " (z)"));

    public Color Colour()
    {
        var word = Word("a colour like #3F9E8F");
        return Color.TryParse(word, out var colour) ? colour : throw Mistake($"'{word}' is no colour: write it like #3F9E8F");
    }

    public InvalidDataException Mistake(string what) => new($"{Place}: {what}.");

    private static bool Read(string word, out float number) =>
        float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out number) && float.IsFinite(number);
}
