using System.Numerics;
using System.Runtime.InteropServices;

namespace Thornmaw.Engine;

public enum TextAlign
{
    Left,
    Center,
    Right,
}

public enum VerticalAlign
{
    Top,
    Middle,
    Bottom,
}

/// <summary>Breaks characters into lines and gives each its place. y grows downwards from the first line's top.</summary>
internal sealed class TextLayout
{
    private const int Ellipsis = 0x2026;

    private readonly List<(int Start, int End, float Width)> _lines = [];

    public List<TextCharacter> Characters { get; } = [];

    public Vector2 Size { get; private set; }

    public int LineCount => _lines.Count;

    /// <summary>A line was trimmed, or a word broken in the middle.</summary>
    public bool IsCut { get; private set; }

    /// <summary>Width of the widest line if lines break only where the text says so.</summary>
    public static float NaturalWidth(List<TextCharacter> characters, float spacing)
    {
        var (widest, width) = (0f, 0f);
        foreach (ref readonly var character in CollectionsMarshal.AsSpan(characters))
        {
            if (character.Rune == '\n')
                width = 0;
            else
                width += character.Advance + spacing * character.Size;
            widest = Math.Max(widest, width);
        }
        return widest;
    }

    public void Arrange(float width, bool wrap, bool trim, TextAlign align, float spacing, float lineSpacing)
    {
        Break(wrap ? width : float.PositiveInfinity, spacing);
        if (trim && !wrap)
            Trim(width, spacing);
        var (top, widest) = (0f, 0f);
        var characters = CollectionsMarshal.AsSpan(Characters);
        for (var line = 0; line < _lines.Count; line++)
        {
            var (start, end, length) = _lines[line];
            var (ascent, descent) = Extent(start, end);
            var x = align switch { TextAlign.Center => (width - length) / 2, TextAlign.Right => width - length, _ => 0 };
            for (var i = start; i < end; i++)
            {
                characters[i].X = x;
                characters[i].Baseline = top + ascent;
                characters[i].Line = line;
                if (characters[i].Rune != '\n')
                    x += characters[i].Advance + spacing * characters[i].Size;
            }
            widest = Math.Max(widest, length);
            top += (ascent + descent) * (line == _lines.Count - 1 ? 1 : lineSpacing);
        }
        Size = new(widest, top);
    }

    private void Break(float width, float spacing)
    {
        _lines.Clear();
        IsCut = false;
        var characters = CollectionsMarshal.AsSpan(Characters);
        var (start, lastGap, x, atGap) = (0, -1, 0f, 0f);
        for (var i = 0; i < characters.Length; i++)
        {
            if (characters[i].Rune == '\n')
            {
                _lines.Add((start, i + 1, x));
                (start, lastGap, x) = (i + 1, -1, 0);
                continue;
            }
            if (characters[i].Rune == ' ')
                (lastGap, atGap) = (i, x);
            var advance = characters[i].Advance + spacing * characters[i].Size;
            // A space may hang over the end of the line; a word that is longer than the line is broken.
            if (x + advance > width + 0.01f && characters[i].Rune != ' ' && i > start)
            {
                IsCut |= lastGap < 0;
                var next = lastGap >= 0 ? lastGap + 1 : i;
                _lines.Add((start, next, lastGap >= 0 ? atGap : x));
                (start, lastGap, x) = (next, -1, 0);
                for (var k = next; k < i; k++)
                    x += characters[k].Advance + spacing * characters[k].Size;
            }
            x += advance;
        }
        _lines.Add((start, characters.Length, x));
    }

    private void Trim(float width, float spacing)
    {
        if (_lines.Count != 1 || _lines[0].Width <= width || Characters.Count == 0)
            return;
        var dots = Characters[0] with { Rune = Ellipsis, Letter = Characters[0].Letter.Face?.Find(Ellipsis) ?? default, Icon = null };
        var (count, x) = (0, dots.Advance);
        while (count < Characters.Count && x + Characters[count].Advance <= width)
            x += Characters[count++].Advance + spacing * dots.Size;
        Characters.RemoveRange(count, Characters.Count - count);
        Characters.Add(dots);
        IsCut = true;
        _lines[0] = (0, Characters.Count, x);
    }

    private (float Ascent, float Descent) Extent(int start, int end)
    {
        var (ascent, descent) = (0f, 0f);
        for (var i = start; i < end || i == start; i++)
        {
            if (i >= Characters.Count)
                break;
            var character = Characters[i];
            ascent = Math.Max(ascent, character.Size * (character.Letter.Face?.Ascent ?? 0.93f));
            descent = Math.Max(descent, character.Size * (character.Letter.Face?.Descent ?? 0.24f));
        }
        // An empty last line is as high as the one before.
        return ascent == 0 && Characters.Count > 0 && start > 0 ? Extent(start - 1, start) : (ascent, descent);
    }
}
