using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// A rectangle of the interface. Anchors are fractions of the parent's rectangle, the pivot a fraction of its own;
/// y grows upwards, as everywhere.
/// </summary>
public sealed class RectTransform : Transform
{
    public Vector2 AnchorMin { get; set; } = new(0.5f, 0.5f);
    public Vector2 AnchorMax { get; set; } = new(0.5f, 0.5f);
    public Vector2 Pivot { get; set; } = new(0.5f, 0.5f);

    /// <summary>Where the pivot lies, measured from the anchors' reference point.</summary>
    public Vector2 AnchoredPosition { get; set; }

    /// <summary>Size added to the distance between the anchors: the whole size when they coincide.</summary>
    public Vector2 SizeDelta { get; set; } = new(100, 100);
}
