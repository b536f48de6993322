using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Scales graphics, which are one metre wide, to the area that an ability strikes.</summary>
internal static unsafe class AbilityScale
{
    /// <summary>False when the ability has no shape.</summary>
    public static bool Apply(Ability* ability, SceneObject? graphic)
    {
        if (graphic == null || ability->AbilityData.GetStatsForLevel(ability).ShapeConfig is not { } shape)
            return false;
        var usual = graphic.Transform.LocalScale;
        graphic.Transform.LocalScale = shape.Kind switch
        {
            ShapeKind.Circle => new Vector3(2 * shape.CircleRadius.AsFloat),
            ShapeKind.Box => new(shape.BoxExtents.X.AsFloat, usual.Y, shape.BoxExtents.Y.AsFloat),
            ShapeKind.Polygon when Looks.Of<PolygonColliderAsset>(AssetDatabase.Current.Find<PolygonCollider>(shape.Polygon)) is { } polygon =>
                new(polygon.VisualSize.X, usual.Y, polygon.VisualSize.Y),
            _ => usual,
        };
        return true;
    }
}
