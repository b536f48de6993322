using System.Numerics;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Where an entity stands in the drawn world, and which way it looks.</summary>
internal readonly record struct EntityPose(Vector3 Position, Quaternion Rotation)
{
    public static unsafe bool TryRead(Entity* entity, out EntityPose pose)
    {
        pose = default;
        if (entity == null)
            return false;
        var inSpace = Entity.GetTransform3D(entity);
        if (inSpace != null && inSpace->use3D)
        {
            pose = new(inSpace->Position.ToWorld(), Turn(inSpace->Rotation));
            return true;
        }
        var onGround = Entity.GetTransform2D(entity);
        if (onGround == null)
            return false;
        pose = new(onGround->Position.ToWorld(), Turn(onGround->Rotation));
        return true;
    }

    private static Quaternion Turn(FP radians) => Quaternion.CreateFromAxisAngle(Vector3.UnitY, -radians.AsFloat);
}

/// <summary>Converts points of the match to the drawn world.</summary>
public static class WorldPoints
{
    public static Vector3 ToWorld(this FPVector2 point, float height = 0) => new(point.X.AsFloat, height, point.Y.AsFloat);

    public static Vector3 ToWorld(this FPVector3 point) => new(point.X.AsFloat, point.Y.AsFloat, point.Z.AsFloat);
}
