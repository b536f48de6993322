namespace Thornmaw.Engine;

/// <summary>
/// How a panel, a button or a bar is drawn: all of it numbers and colours, so that any two looks can be blended.
/// </summary>
public record struct ShapeLook
{
    public ShapeLook() { }

    /// <summary>Corner radius; larger than half the height makes a pill.</summary>
    public float Radius { get; set; } = 16;

    /// <summary>Sideways lean, as a fraction of the height.</summary>
    public float Slant { get; set; }

    /// <summary>Units by which the shape is larger than its rectangle.</summary>
    public float Grow { get; set; }

    public Color FillTop { get; set; } = Color.White;
    public Color FillBottom { get; set; } = Color.White;

    public float EdgeWidth { get; set; }
    public Color EdgeTop { get; set; } = Color.Clear;
    public Color EdgeBottom { get; set; } = Color.Clear;

    /// <summary>A line of light below the upper edge.</summary>
    public Color Gloss { get; set; } = Color.Clear;

    /// <summary>Height of the thick lower rim that makes a button something to press.</summary>
    public float Lip { get; set; }
    public Color LipColor { get; set; } = Color.Clear;

    public float ShadowBlur { get; set; }
    public float ShadowDrop { get; set; }
    public Color Shadow { get; set; } = Color.Clear;

    public float GlowBlur { get; set; }
    public Color Glow { get; set; } = Color.Clear;

    public static ShapeLook Lerp(in ShapeLook a, in ShapeLook b, float t) => new()
    {
        Radius = float.Lerp(a.Radius, b.Radius, t),
        Slant = float.Lerp(a.Slant, b.Slant, t),
        Grow = float.Lerp(a.Grow, b.Grow, t),
        FillTop = Color.Lerp(a.FillTop, b.FillTop, t),
        FillBottom = Color.Lerp(a.FillBottom, b.FillBottom, t),
        EdgeWidth = float.Lerp(a.EdgeWidth, b.EdgeWidth, t),
        EdgeTop = Color.Lerp(a.EdgeTop, b.EdgeTop, t),
        EdgeBottom = Color.Lerp(a.EdgeBottom, b.EdgeBottom, t),
        Gloss = Color.Lerp(a.Gloss, b.Gloss, t),
        Lip = float.Lerp(a.Lip, b.Lip, t),
        LipColor = Color.Lerp(a.LipColor, b.LipColor, t),
        ShadowBlur = float.Lerp(a.ShadowBlur, b.ShadowBlur, t),
        ShadowDrop = float.Lerp(a.ShadowDrop, b.ShadowDrop, t),
        Shadow = Color.Lerp(a.Shadow, b.Shadow, t),
        GlowBlur = float.Lerp(a.GlowBlur, b.GlowBlur, t),
        Glow = Color.Lerp(a.Glow, b.Glow, t),
    };
}
