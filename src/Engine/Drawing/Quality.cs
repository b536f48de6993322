namespace Thornmaw.Engine;

/// <summary>How much work the graphics card gets. The levels change shadows, grass, ink and the sharpness of edges.</summary>
public static class Quality
{
    private static readonly string[] LevelNames = ["Low", "Medium", "High"];

    public static IReadOnlyList<string> Names => LevelNames;

    public static int Level
    {
        get;
        set => field = Math.Clamp(value, 0, LevelNames.Length - 1);
    } = 2;

    /// <summary>Edge of the square shadow map; 0 draws dark discs under everything instead.</summary>
    public static int ShadowSize => Level switch { 0 => 0, 1 => 1024, _ => 2048 };

    /// <summary>Part of the grass blades that is drawn.</summary>
    public static float GrassDensity => Level switch { 0 => 0.4f, 1 => 0.7f, _ => 1 };

    /// <summary>Distance up to which figures have an ink line.</summary>
    public static float InkDistance => Level == 0 ? 0 : 60;
}
