using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>A named kind of lettering: titles, numbers, running text.</summary>
public sealed record TextStyle
{
    public string Name { get; init; } = "";

    /// <summary>File name of the font without its extension, in the folder "fonts" beside the program.</summary>
    public string Face { get; init; } = "Roboto-Medium";

    public float Size { get; init; } = 28;
    public Color Top { get; init; } = Color.White;
    public Color Bottom { get; init; } = Color.White;

    /// <summary>Width of the line around letters, as a fraction of their size.</summary>
    public float Outline { get; init; }
    public Color OutlineColor { get; init; } = Color.Black;

    /// <summary>Where the shadow falls, as a fraction of the size; y down.</summary>
    public Vector2 Shadow { get; init; }
    public Color ShadowColor { get; init; } = Color.Clear;

    /// <summary>Room between letters, as a fraction of the size.</summary>
    public float Spacing { get; init; }
    public bool Capitals { get; init; }
}
