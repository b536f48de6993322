namespace Thornmaw.Lockstep;

public enum ShapeKind
{
    None = 0,
    Circle = 1,
    Polygon = 2,
    Box = 3,
}

/// <summary>The outline of a body as content describes it.</summary>
public sealed class ShapeConfig
{
    public ShapeKind Kind { get; set; }

    /// <summary>The GUID of the <see cref="PolygonCollider"/>.</summary>
    public string? Polygon { get; set; }

    public FP CircleRadius { get; set; }

    /// <summary>Width and depth of the box, from side to side.</summary>
    public FPVector2 BoxExtents { get; set; }

    public static ShapeConfig Circle(FP radius) => new() { Kind = ShapeKind.Circle, CircleRadius = radius };
    public static ShapeConfig Box(FP width, FP depth) => new() { Kind = ShapeKind.Box, BoxExtents = new(width, depth) };
}

/// <summary>The outline of a body inside a frame.</summary>
public struct Shape
{
    public ShapeKind Kind;
    private int _polygon;
    public FP CircleRadius;

    /// <summary>Width and depth of the box, from side to side.</summary>
    public FPVector2 BoxExtents;

    /// <summary>No part of the shape is farther from its centre than this.</summary>
    internal FP Reach;

    public readonly PolygonCollider? Polygon => AssetDatabase.Current.Get<PolygonCollider>(_polygon);

    /// <summary>Null gives the empty shape.</summary>
    public static implicit operator Shape(ShapeConfig? config)
    {
        if (config == null)
            return default;
        var polygon = config.Kind == ShapeKind.Polygon ? AssetDatabase.Current.Find<PolygonCollider>(config.Polygon) : null;
        return new()
        {
            Kind = config.Kind,
            _polygon = polygon?.Id ?? 0,
            CircleRadius = config.CircleRadius,
            BoxExtents = config.BoxExtents,
            Reach = config.Kind switch
            {
                ShapeKind.Circle => config.CircleRadius,
                ShapeKind.Box => config.BoxExtents.Magnitude / 2 + FP.FromRaw(2),
                _ => polygon?.Reach ?? 0,
            },
        };
    }
}
