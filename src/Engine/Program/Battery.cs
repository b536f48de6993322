namespace Thornmaw.Engine;

/// <summary>The machine's battery.</summary>
public static class Battery
{
    /// <summary>Gives the charge from 0 to 1, or nothing without a battery. The window puts the system's answer here.</summary>
    public static Func<float?> ReadLevel { get; set; } = static () => null;

    internal static void Reset() => ReadLevel = static () => null;
}
