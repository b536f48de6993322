using SkiaSharp;

namespace Thornmaw.Engine;

/// <summary>Fonts installed on the player's machine, for scripts that the game's own fonts lack.</summary>
internal static class SystemFonts
{
    private static readonly string[] Folders =
    [
        "/usr/share/fonts", "/usr/local/share/fonts",
        Path.Combine(Application.UserFolder, "fonts"),
    ];

    // Families that cover many scripts. Looking into every font of a machine would take seconds.
    private static readonly string[] Families =
        ["NotoSansCJK", "NotoSans", "DejaVuSans", "DroidSans", "wqy", "Unifont", "Nanum", "TakaoGothic", "ipag", "FreeSans", "NotoEmoji"];

    private static readonly Lazy<List<SKFont>> Known = new(Search);

    public static SKTypeface? Find(int rune)
    {
        if (SKFontManager.Default.MatchCharacter(rune) is { } matched)
            return matched;
        // On Linux the drawing library finds no fonts by itself.
        return Known.Value.Find(font => font.GetGlyph(rune) != 0)?.Typeface;
    }

    private static List<SKFont> Search()
    {
        var options = new EnumerationOptions { RecurseSubdirectories = true, IgnoreInaccessible = true };
        var files = Folders.Where(Directory.Exists).SelectMany(folder => Directory.EnumerateFiles(folder, "*.*", options));
        return [.. from file in files
            let name = Path.GetFileNameWithoutExtension(file)
            let rank = Array.FindIndex(Families, family => name.StartsWith(family, StringComparison.OrdinalIgnoreCase))
            where rank >= 0 && (!name.Contains('-') || name.EndsWith("-Regular", StringComparison.Ordinal))
            orderby rank
            let typeface = SKTypeface.FromFile(file)
            where typeface is not null
            select new SKFont(typeface)];
    }
}
