using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Numerics;
using System.Xml;
using System.Xml.Linq;

namespace Thornmaw.Engine;

/// <summary>The colours, letterings and shapes that all screens share. One file holds them: "theme.xml".</summary>
public sealed class Theme
{
    internal const string FileName = "theme.xml";

    private static Theme? _current;

    private readonly Dictionary<string, Color> _colors = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<string, TextStyle> _texts = [];
    private readonly Dictionary<string, ShapeStyle> _shapes = [];
    private readonly string _file;

    private Theme(string file) => _file = file;

    /// <summary>Read on first use.</summary>
    public static Theme Current => _current ??= Load(Content.PathOf(FileName));

    public IEnumerable<string> ColorNames => _colors.Keys;
    public IEnumerable<string> TextNames => _texts.Keys;
    public IEnumerable<string> ShapeNames => _shapes.Keys;

    /// <exception cref="FormatException">Names file and line of the first fault.</exception>
    public static Theme Load(string path)
    {
        var theme = new Theme(path);
        try
        {
            foreach (var element in XDocument.Load(path, LoadOptions.SetLineInfo).Root!.Elements())
                theme.Read(element);
        }
        catch (XmlException exception)
        {
            throw new FormatException($"{path}: {exception.Message}", exception);
        }
        return theme;
    }

    public static void Use(Theme theme) => _current = theme;

    /// <summary>A name from the top of the file, or "Name/50" for half its opacity.</summary>
    public bool TryColor(string name, out Color color)
    {
        var slash = name.IndexOf('/');
        if (slash < 0)
            return _colors.TryGetValue(name, out color);
        var isKnown = int.TryParse(name.AsSpan(slash + 1), out var percent) & _colors.TryGetValue(name[..slash], out color);
        color = color.Fade(percent / 100f);
        return isKnown;
    }

    public Color Color(string name) => _colors.TryGetValue(name, out var color) ? color : throw Missing("colour", name, _colors.Keys);

    public TextStyle Text(string name) => _texts.TryGetValue(name, out var style) ? style : throw Missing("text", name, _texts.Keys);

    public ShapeStyle Shape(string name) => _shapes.TryGetValue(name, out var style) ? style : throw Missing("shape", name, _shapes.Keys);

    private KeyNotFoundException Missing(string kind, string name, IEnumerable<string> known) =>
        new($"{_file} has no {kind} '{name}'. It has {string.Join(", ", known)}.");

    private void Read(XElement element)
    {
        var name = element.Attribute("Name")?.Value ?? throw Fault(element, "has no Name");
        switch (element.Name.LocalName)
        {
            case "Color":
                _colors[name] = Color(element, element.Attribute("Value")?.Value ?? "");
                break;
            case "Text":
                _texts[name] = ReadText(element, name);
                break;
            case "Shape":
                _shapes[name] = ReadShape(element, name);
                break;
            default:
                throw Fault(element, "is neither Color, Text nor Shape");
        }
    }

    private TextStyle ReadText(XElement element, string name)
    {
        var style = element.Attribute("Like") is { } like ? Text(like.Value) : new TextStyle();
        style = style with { Name = name };
        foreach (var (key, value) in Attributes(element))
        {
            style = key switch
            {
                "Face" => style with { Face = value },
                "Size" => style with { Size = Number(element, value) },
                "Fill" => style with { Top = Color(element, Word(value, 0)), Bottom = Color(element, Word(value, 1)) },
                "Outline" => style with { Outline = Number(element, Word(value, 0)), OutlineColor = Color(element, Word(value, 1)) },
                "Shadow" => style with
                {
                    Shadow = new Vector2(Number(element, Word(value, 0)), Number(element, Word(value, 1))),
                    ShadowColor = Color(element, Word(value, 2)),
                },
                "Spacing" => style with { Spacing = Number(element, value) },
                "Capitals" => style with { Capitals = value == "true" },
                _ => throw Fault(element, $"has an unknown attribute {key}"),
            };
        }
        return style;
    }

    private ShapeStyle ReadShape(XElement element, string name)
    {
        var like = element.Attribute("Like") is { } other ? Shape(other.Value) : null;
        var looks = new ShapeLook[Enum.GetValues<SelectionState>().Length];
        var normal = Apply(element, like?.For(SelectionState.Normal) ?? new());
        // Each state starts from the same state of the style that this one is like, or else from this style's own normal look.
        for (var i = 0; i < looks.Length; i++)
            looks[i] = Apply(element, like?.For((SelectionState)i) ?? normal);
        foreach (var variant in element.Elements())
        {
            if (!Enum.TryParse<SelectionState>(variant.Name.LocalName, out var state))
                throw Fault(variant, "is no state of a button");
            looks[(int)state] = Apply(variant, looks[(int)state]);
        }
        return new(name, looks);
    }

    private ShapeLook Apply(XElement element, ShapeLook look)
    {
        foreach (var (key, value) in Attributes(element))
        {
            switch (key)
            {
                case "Radius":
                    look.Radius = Number(element, value);
                    break;
                case "Slant":
                    look.Slant = Number(element, value);
                    break;
                case "Grow":
                    look.Grow = Number(element, value);
                    break;
                case "Fill":
                    (look.FillTop, look.FillBottom) = (Color(element, Word(value, 0)), Color(element, Word(value, 1)));
                    break;
                case "Edge":
                    look.EdgeWidth = Number(element, Word(value, 0));
                    (look.EdgeTop, look.EdgeBottom) = (Color(element, Word(value, 1)), Color(element, Word(value, 2)));
                    break;
                case "Gloss":
                    look.Gloss = Color(element, value);
                    break;
                case "Lip":
                    (look.Lip, look.LipColor) = (Number(element, Word(value, 0)), Color(element, Word(value, 1)));
                    break;
                case "Shadow":
                    (look.ShadowBlur, look.ShadowDrop) = (Number(element, Word(value, 0)), Number(element, Word(value, 1)));
                    look.Shadow = Color(element, Word(value, 2));
                    break;
                case "Glow":
                    (look.GlowBlur, look.Glow) = (Number(element, Word(value, 0)), Color(element, Word(value, 1)));
                    break;
                default:
                    throw Fault(element, $"has an unknown attribute {key}");
            }
        }
        return look;
    }

    private static IEnumerable<(string Key, string Value)> Attributes(XElement element) =>
        from attribute in element.Attributes()
        where attribute.Name.LocalName is not ("Name" or "Like")
        select (attribute.Name.LocalName, attribute.Value);

    // A single word where two are expected stands for both.
    private static string Word(string value, int index)
    {
        var words = value.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        return words.Length == 0 ? "" : words[Math.Min(index, words.Length - 1)];
    }

    private float Number(XElement element, string text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number)
            ? number
            : throw Fault(element, $"needs a number in place of '{text}'");

    /// <summary>"#RRGGBB", "#RRGGBBAA", a name from the top of the file, or "Name/50" for half its opacity.</summary>
    private Color Color(XElement element, string text)
    {
        if (Engine.Color.TryParse(text, out var color) || TryColor(text, out color))
            return color;
        throw Fault(element, $"needs a colour in place of '{text}'");
    }

    [DoesNotReturn]
    private FormatException Fault(XElement element, string what) =>
        throw new FormatException($"{_file}, line {((IXmlLineInfo)element).LineNumber}: {element.Name} {what}.");
}
