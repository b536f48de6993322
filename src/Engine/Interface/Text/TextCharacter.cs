namespace Thornmaw.Engine;

/// <summary>One character of a text that has been laid out.</summary>
internal struct TextCharacter
{
    public int Rune;
    public FontFace.Letter Letter;
    public float Size;

    /// <summary>Replaces the colour of the text's style.</summary>
    public Color? Color;
    public Sprite? Icon;

    /// <summary>Distance from the text's left edge, and of the base line from the top.</summary>
    public float X;
    public float Baseline;
    public int Line;

    /// <summary>Index in the string that the character came from.</summary>
    public int Source;

    public readonly float Advance => Icon is null ? Letter.Advance * Size : Size * 1.1f;
}
