namespace Thornmaw.Engine;

/// <summary>The machine's battery.</summary>
public static class Battery
{
    /// <summary>The charge from 0 to 1, or null without a battery. The window sets a function that asks the system.</summary>
    public static Func<float?> ReadLevel { get; set; } = static () => null;

    internal static void Reset() => ReadLevel = static () => null;
}
