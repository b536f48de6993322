namespace Thornmaw.Engine;

/// <summary>
/// Reads music that is written down as text:
/// <code>
/// tempo 96                         beats a minute; a step is a quarter of a beat
/// instrument bass                  the layers below it sound together for each note
///   saw volume 0.4 low 700
/// pattern A 32                     32 steps long
///   bass  D2 . . D2 - - A1 .       a note, a rest, a note held on; "D3+F3" is a chord; the line repeats until the end
/// play A A B                       the order of the patterns; the whole runs in a circle
/// finish room 0.3
/// </code>
/// "once" in place of "play" makes a piece that ends.
/// </summary>
public static class SongFile
{
    public static AudioClip Read(string name, string text) => Parse(name, text).ToClip();

    /// <summary>What is wrong with lines that go on after their pattern. The song plays without their ends.</summary>
    internal static IEnumerable<string> LongTracks(string name, string text) => Parse(name, text).LongTracks;

    private static Song Parse(string name, string text)
    {
        var song = new Song(name);
        foreach (var (line, words) in TextLines.Of(text))
            song.Add(line, words);
        return song;
    }
}
