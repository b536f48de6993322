namespace Thornmaw.Engine;

/// <summary>Colours at the four corners of a text.</summary>
[Storable]
public record struct TextGradient(Color TopLeft, Color TopRight, Color BottomLeft, Color BottomRight)
{
    public TextGradient(Color all) : this(all, all, all, all) { }

    public TextGradient(Color top, Color bottom) : this(top, top, bottom, bottom) { }
}
