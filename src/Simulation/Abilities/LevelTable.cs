namespace Thornmaw.Simulation;

/// <summary>Looks up the entry of a level in a table that may be missing, or shorter than the level asks for.</summary>
internal static class LevelTable
{
    public static T At<T>(T[]? levels, int levelIndex, T otherwise) =>
        levels is { Length: > 0 } ? levels[FPExtensions.Clamp(levelIndex, 0, levels.Length - 1)] : otherwise;
}
