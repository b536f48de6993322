using SkiaSharp;

namespace Thornmaw.Engine;

/// <summary>The glyphs of one font file, with their widths as far as they were needed.</summary>
internal sealed class FontFace
{
    private const float RulerSize = 256;

    private static readonly Dictionary<string, FontFace> Known = [];
    private static readonly Dictionary<int, FontFace?> Substitutes = [];

    private readonly SKTypeface _typeface;
    private readonly SKFont _ruler;
    private readonly Dictionary<int, Letter> _letters = [];
    private readonly Dictionary<float, SKFont> _sizes = [];

    private FontFace(SKTypeface typeface)
    {
        _typeface = typeface;
        _ruler = Font(RulerSize);
        (Ascent, Descent) = (-_ruler.Metrics.Ascent / RulerSize, _ruler.Metrics.Descent / RulerSize);
        CapHeight = _ruler.Metrics.CapHeight / RulerSize;
    }

    /// <summary>A glyph id and its advance as a fraction of the font size.</summary>
    public readonly record struct Letter(FontFace Face, ushort Glyph, float Advance);

    public float Ascent { get; }
    public float Descent { get; }
    public float CapHeight { get; }

    /// <summary>The font in the file of this name, for instance "Roboto-Medium".</summary>
    public static FontFace Named(string name)
    {
        if (Known.TryGetValue(name, out var known))
            return known;
        var path = Path.Combine(AppContext.BaseDirectory, "fonts", name + ".ttf");
        var typeface = File.Exists(path) ? SKTypeface.FromFile(path) : null;
        if (typeface is null)
            Log.Error($"There are no letters '{name}': {path} cannot be read.");
        return Known[name] = new FontFace(typeface ?? SKTypeface.Default);
    }

    public SKFont At(float size) => _sizes.TryGetValue(size, out var font) ? font : _sizes[size] = Font(size);

    public Letter Find(int rune)
    {
        if (_letters.TryGetValue(rune, out var letter))
            return letter;
        var glyph = _ruler.GetGlyph(rune);
        if (glyph == 0 && Substitute(rune) is { } other)
            return _letters[rune] = other.Find(rune);
        Span<ushort> glyphs = [glyph];
        Span<float> widths = [0];
        _ruler.GetGlyphWidths(glyphs, widths, []);
        return _letters[rune] = new Letter(this, glyph, widths[0] / RulerSize);
    }

    // Players' names come in every script. Characters that the game's own fonts lack are taken from the system's.
    private static FontFace? Substitute(int rune)
    {
        if (Substitutes.TryGetValue(rune, out var known))
            return known;
        var typeface = SystemFonts.Find(rune);
        if (typeface is null)
            return Substitutes[rune] = null;
        if (!Known.TryGetValue(typeface.FamilyName, out var face))
            Known[typeface.FamilyName] = face = new FontFace(typeface);
        return Substitutes[rune] = face._ruler.GetGlyph(rune) == 0 ? null : face;
    }

    private SKFont Font(float size) => new(_typeface, size)
    {
        Subpixel = true,
        LinearMetrics = true,
        Hinting = SKFontHinting.None,
        Edging = SKFontEdging.Antialias,
    };
}
