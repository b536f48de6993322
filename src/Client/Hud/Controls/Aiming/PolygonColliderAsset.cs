using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>What kind of shape a polygon is drawn as.</summary>
public enum PreviewShape
{
    HalfCircle = 0,
    Triangle = 1,
}

/// <summary>How the outline of an area is drawn on the ground.</summary>
public sealed class PolygonColliderAsset : DataAsset
{
    public PreviewShape PreviewShape;
    public Vector2 VisualSize = Vector2.One;
}
