using System.Globalization;
using System.Text;

namespace Thornmaw.Engine;

/// <summary>
/// Turns a string into characters. With markup on, it understands color, alpha, size, b, i, font, icon and br in angle
/// brackets; whatever is no such tag stays as it is written.
/// </summary>
internal static class Markup
{
    private readonly record struct Tag(string Name, Color? Color, float Size, TextStyle Style, string Face);

    // Shared by all calls, since the damage numbers of a fight are read many times a second.
    private static readonly Stack<Tag> Open = new();

    /// <summary>Makes text of others safe to put into a string with markup.</summary>
    public static string Escape(string text) => text.Replace("<", "<<");

    public static void Read(ReadOnlySpan<char> text, TextStyle style, float size, bool markup, List<TextCharacter> characters)
    {
        characters.Clear();
        var open = Open;
        open.Clear();
        var now = new Tag("", null, size, style, style.Face);
        for (var i = 0; i < text.Length;)
        {
            if (markup && text[i] == '<')
            {
                if (i + 1 < text.Length && text[i + 1] == '<')
                {
                    Add('<', i);
                    i += 2;
                    continue;
                }
                var length = text[i..].IndexOf('>');
                if (length > 0 && Apply(text.Slice(i + 1, length - 1), i))
                {
                    i += length + 1;
                    continue;
                }
            }
            Rune.DecodeFromUtf16(text[i..], out var rune, out var used);
            if (rune.Value != '\r')
                Add(rune.Value, i);
            i += used;
        }

        void Add(int rune, int source)
        {
            var shown = now.Style.Capitals ? Rune.ToUpperInvariant(new Rune(rune)).Value : rune;
            characters.Add(new TextCharacter
            {
                Rune = shown,
                Letter = shown == '\n' ? default : FontFace.Named(now.Face).Find(shown),
                Size = now.Size,
                Color = now.Color,
                Source = source,
            });
        }

        bool Apply(ReadOnlySpan<char> tag, int source)
        {
            if (tag.Length == 0)
                return false;
            if (tag[0] == '/')
            {
                var closing = tag[1..];
                if (open.Count == 0 || !closing.Equals(open.Peek().Name, StringComparison.OrdinalIgnoreCase))
                    return IsKnown(closing);
                var name = open.Pop();
                now = name with { Name = "" };
                return true;
            }
            var equals = tag.IndexOf('=');
            var key = (equals < 0 ? tag : tag[..equals]).ToString().ToLowerInvariant();
            var value = equals < 0 ? "" : tag[(equals + 1)..].Trim('"').ToString();
            if (key.StartsWith('#'))
                (key, value) = ("color", key);
            var next = now;
            switch (key)
            {
                case "br":
                    Add('\n', source);
                    return true;
                case "icon":
                    characters.Add(new TextCharacter
                    {
                        Rune = 0xFFFC,
                        Icon = Sprite.Load("icons/" + value),
                        Size = now.Size,
                        Color = now.Color,
                        Source = source
                    });
                    return true;
                case "b":
                    next = now with { Face = Bold(now.Face) };
                    break;
                case "i":
                    next = now with { Face = now.Face.EndsWith("Italic", StringComparison.Ordinal) ? now.Face : now.Face.Replace("-Regular", "-") + "Italic" };
                    break;
                case "color" when TryColor(value, out var color):
                    next = now with { Color = color };
                    break;
                case "alpha" when TryAlpha(value, out var alpha):
                    next = now with { Color = (now.Color ?? Color.White) with { A = alpha } };
                    break;
                case "size" when TrySize(value, now.Size, size, out var changed):
                    next = now with { Size = changed };
                    break;
                case "font" when Theme.Current.TextNames.Contains(value):
                    next = now with { Face = Theme.Current.Text(value).Face };
                    break;
                default:
                    return false;
            }
            open.Push(now with { Name = key });
            now = next;
            return true;
        }
    }

    private static bool IsKnown(ReadOnlySpan<char> name) => name.ToString().ToLowerInvariant() is "color" or "alpha" or "size" or "b" or "i" or "font";

    private static string Bold(string face)
    {
        var dash = face.IndexOf('-');
        var italic = face.EndsWith("Italic", StringComparison.Ordinal) ? "Italic" : "";
        return dash < 0 || face.Contains("Black", StringComparison.Ordinal) ? face : face[..dash] + "-Bold" + italic;
    }

    // "#RRGGBB", a colour of the theme, or one that everybody knows by name.
    private static bool TryColor(string text, out Color color)
    {
        if (Color.TryParse(text, out color) || Theme.Current.TryColor(text, out color))
            return true;
        var known = System.Drawing.Color.FromName(text);
        if (!known.IsKnownColor)
            return false;
        color = new(known.R / 255f, known.G / 255f, known.B / 255f);
        return true;
    }

    private static bool TryAlpha(string text, out float alpha)
    {
        var found = int.TryParse(text.TrimStart('#'), NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var part);
        alpha = part / 255f;
        return found;
    }

    // A size may be absolute ("40"), relative to the size around it ("+4", "-15") or a percentage of the text's own size ("80%").
    private static bool TrySize(string text, float around, float whole, out float size)
    {
        size = around;
        if (!float.TryParse(text.TrimEnd('%'), NumberStyles.Float, CultureInfo.InvariantCulture, out var number))
            return false;
        size = Math.Max(1, text.EndsWith('%') ? whole * number / 100 : text[0] is '+' or '-' ? around + number : number);
        return true;
    }
}
