using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>The one light of the world and the air that it shines through.</summary>
public static class Sun
{
    /// <summary>From the ground towards the sun.</summary>
    public static Vector3 Direction { get; set; } = Vector3.Normalize(new(0.55f, 0.95f, 0.35f));

    public static Color Light { get; set; } = new(1.16f, 1.08f, 0.92f);
    public static Color Shade { get; set; } = new(0.46f, 0.49f, 0.7f);
    public static Color Haze { get; set; } = new(0.62f, 0.8f, 0.86f);

    /// <summary>Direction and strength of the wind that moves grass, leaves and clouds.</summary>
    public static Vector2 Wind { get; set; } = new(0.8f, 0.3f);
}
