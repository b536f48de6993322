namespace Thornmaw.Simulation.Content;

/// <summary>One text file of the game's content, read by whoever may read files.</summary>
public readonly record struct ContentFile(string Path, string Text)
{
    /// <summary>The name by which other files refer to this one.</summary>
    public string Name => System.IO.Path.GetFileNameWithoutExtension(Path);
}

/// <summary>Something wrong in a file, with the field that it concerns.</summary>
public readonly record struct ContentFault(string File, string Field, string Reason)
{
    public override string ToString() => Field == "" ? $"{File}: {Reason}" : $"{File}: {Field}: {Reason}";
}

/// <summary>Content that cannot be played, with everything that is wrong with it.</summary>
public sealed class MatchContentException(IReadOnlyList<ContentFault> faults) : IOException(string.Join(Environment.NewLine, faults))
{
    public IReadOnlyList<ContentFault> Faults => faults;
}
