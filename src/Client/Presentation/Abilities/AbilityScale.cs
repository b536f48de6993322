using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Makes graphics of one metre as large as what an ability strikes.</summary>
internal static unsafe class AbilityScale
{
    /// <summary>False when the ability has no shape.</summary>
    public static bool Apply(Ability* ability, SceneObject? graphic)
    {
        if (graphic == null || ability->AbilityData.GetStatsForLevel(ability).ShapeConfig is not { } shape)
            return false;
        var height = graphic.Transform.LocalScale.Y;
        graphic.Transform.LocalScale = shape.Kind switch
        {
            ShapeKind.Circle => new Vector3(2 * shape.CircleRadius.AsFloat),
            ShapeKind.Box => new(shape.BoxExtents.X.AsFloat, height, shape.BoxExtents.Y.AsFloat),
            ShapeKind.Polygon => Around(shape, height),
            _ => graphic.Transform.LocalScale,
        };
        return true;
    }

    private static Vector3 Around(ShapeConfig shape, float height)
    {
        var size = Vector2.Zero;
        foreach (var corner in ((Shape)shape).Polygon?.Points ?? [])
            size = Vector2.Max(size, 2 * Vector2.Abs(new(corner.X.AsFloat, corner.Y.AsFloat)));
        return new(size.X, height, size.Y);
    }
}
