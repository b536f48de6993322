namespace Thornmaw.Arena;

/// <summary>Tells in what two frames differ that should be the same.</summary>
internal static class FrameDifference
{
    private const int MostValues = 8;

    /// <summary>
    /// The first values in the dump of a frame that the other's lacks, a line each. They aren't paired: an entity that is only in one
    /// frame shifts all lines after it.
    /// </summary>
    public static string FirstValues(string dump, string other) =>
        string.Concat(dump.Split('\n').Except(other.Split('\n')).Take(MostValues).Select(static value => $"\n  {value}"));
}
