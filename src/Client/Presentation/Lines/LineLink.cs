using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A segment between two points of rectangles: 0 0 is a rectangle's lower left corner, 1 1 its upper right.</summary>
[Storable]
public struct LineLink()
{
    /// <summary>The line's own rectangle when not set.</summary>
    public RectTransform? startTarget;

    public RectTransform? endTarget;
    public Vector2 startAnchor = new(0.5f);
    public Vector2 endAnchor = new(0.5f);

    public static LineLink Default => new();
}

/// <summary>How the two colours of a line spread over its segments.</summary>
public enum LineGradientMode
{
    Stretch = 0,
    PerSegment = 1,
}
