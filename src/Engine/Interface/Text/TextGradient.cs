namespace Thornmaw.Engine;

/// <summary>Colours at the four corners of a text.</summary>
[Storable]
public record struct TextGradient(
    [property: Stored] Color TopLeft, [property: Stored] Color TopRight,
    [property: Stored] Color BottomLeft, [property: Stored] Color BottomRight)
{
    public TextGradient(Color all) : this(all, all, all, all) { }

    public TextGradient(Color top, Color bottom) : this(top, top, bottom, bottom) { }
}
