using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Turns what a stick says on the screen into a direction on the ground, and back.</summary>
internal static class GroundDirections
{
    /// <summary>Up on the screen is away from the camera, however steeply it looks down.</summary>
    public static Vector2 ToGround(this Transform? camera, Vector2 stick)
    {
        if (!camera.IsAlive())
            return stick;
        var (right, forward) = Axes(camera);
        return right * stick.X + forward * stick.Y;
    }

    public static Vector2 ToStick(this Transform? camera, Vector2 ground)
    {
        if (!camera.IsAlive())
            return ground;
        var (right, forward) = Axes(camera);
        return new(Vector2.Dot(ground, right), Vector2.Dot(ground, forward));
    }

    private static (Vector2 Right, Vector2 Forward) Axes(Transform camera)
    {
        var (right, forward) = (camera.Right, camera.Forward);
        // A camera that looks straight down has no forward on the ground, so its up takes that place.
        if (forward.X * forward.X + forward.Z * forward.Z < 1e-6f)
            forward = camera.Up;
        return (new(right.X, right.Z), Vector2.Normalize(new(forward.X, forward.Z)));
    }
}
