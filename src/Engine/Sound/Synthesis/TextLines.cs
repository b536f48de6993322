namespace Thornmaw.Engine;

internal static class TextLines
{
    private static readonly char[] Gaps = [' ', '\t'];

    /// <summary>The words of every line that says something, with its number from 1; "#" starts a remark.</summary>
    public static IEnumerable<(int Line, string[] Words)> Of(string text)
    {
        var number = 0;
        foreach (var line in text.Split('\n'))
        {
            number++;
            var remark = line.IndexOf("# ", StringComparison.Ordinal);
            var words = (remark < 0 ? line : line[..remark]).TrimEnd('\r').Split(Gaps, StringSplitOptions.RemoveEmptyEntries);
            if (words.Length > 0 && words[0] != "#")
                yield return (number, words);
        }
    }
}
