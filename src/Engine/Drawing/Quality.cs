namespace Thornmaw.Engine;

/// <summary>How much work the graphics card gets. The levels change shadows, grass, ink, edges and how finely bodies are drawn.</summary>
public static class Quality
{
    // With fewer lines of pixels, players cannot tell heroes apart.
    private const float FewestLines = 400;

    private static readonly string[] LevelNames = ["Low", "Medium", "High"];

    public static IReadOnlyList<string> Names => LevelNames;

    public static int Level
    {
        get;
        set => field = Math.Clamp(value, 0, LevelNames.Length - 1);
    } = 2;

    /// <summary>Edge of the square shadow map; 0 draws dark discs under everything instead.</summary>
    public static int ShadowSize => Level switch { 0 => 0, 1 => 1024, _ => 2048 };

    /// <summary>How many pixels the surface of a hero or creature may deviate from its exact shape, on average.</summary>
    public static float Tolerance => Level switch { 0 => 1.1f, 1 => 0.55f, _ => 0.3f };

    /// <summary>The same for scenery, at which nobody looks as closely as at heroes and creatures.</summary>
    public static float LandTolerance => Level == 0 ? 1.6f : Tolerance;

    /// <summary>Part of the grass blades that is drawn.</summary>
    public static float GrassDensity => Level switch { 0 => 0.4f, 1 => 0.7f, _ => 1 };

    /// <summary>Ink lines that are thinner than this are left out.</summary>
    public static float FinestInk => Level switch { 0 => 1, 1 => 0.5f, _ => 0 };

    /// <summary>Whether the world is drawn with multisampling.</summary>
    public static bool SmoothsEdges => Level > 0;

    /// <summary>
    /// Whether edges are smoothed in the finished picture instead, which costs less. A machine that must draw the world much
    /// smaller needs the time for other things.
    /// </summary>
    public static bool SmoothsPicture => !SmoothsEdges && LowScale > 0.55f;

    /// <summary>Whether crystals and fires light up the ground around them.</summary>
    public static bool ThrowsLight => Level == LevelNames.Length - 1;

    /// <summary>How much finer than the screen a camera's picture in the interface is drawn.</summary>
    public static float Supersampling => Level == 0 && LowScale < 1 ? 1 : 2;

    /// <summary>What <see cref="WorldScale"/> is at the lowest level. The window finds it by watching the frame rate.</summary>
    public static float LowScale { get; set; } = 1;

    /// <summary>The part of the window's width and height at which the world is drawn. The interface stays sharp.</summary>
    public static float WorldScale => Level > 0 ? 1 : Math.Min(1, Math.Max(LowScale, FewestLines / Devices.ScreenSize.Y));
}
