using System.Text.Json;

namespace Thornmaw.Simulation.Content;

/// <summary>One text file of the game's content. The caller reads it, because the simulation itself may not read files.</summary>
public readonly record struct ContentFile(string Path, string Text)
{
    /// <summary>The name by which other files refer to this one.</summary>
    public string Name => System.IO.Path.GetFileNameWithoutExtension(Path);
}

/// <summary>Something wrong in a file, with the field that it concerns.</summary>
public readonly record struct ContentFault(string File, string Field, string Reason)
{
    /// <param name="place">The path, within the file, to the part that couldn't be read; empty when that is all of it.</param>
    public static ContentFault Of(string file, JsonException mistake, string place = "")
    {
        var field = (place + mistake.Path?.TrimStart('$')).TrimStart('.');
        var line = mistake.LineNumber is > 0 && place == "" ? $" (line {mistake.LineNumber + 1})" : "";
        return new(file, field, JsonComplaint.InPlainWords(mistake) + line);
    }

    public override string ToString() => string.Join(": ", new[] { File, Field, Reason }.Where(static part => part != ""));
}

/// <summary>Content that cannot be played, with everything that is wrong with it.</summary>
public sealed class MatchContentException(IReadOnlyList<ContentFault> faults) : IOException(string.Join(Environment.NewLine, faults))
{
    public IReadOnlyList<ContentFault> Faults => faults;
}
