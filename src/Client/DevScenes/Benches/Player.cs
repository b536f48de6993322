using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>The figure of the platformer test: walks by A and D or the arrows, and jumps twice.</summary>
public sealed class Player : Behaviour
{
    /// <summary>The distance at which the figure notices walls, and the height of its middle above the floor.</summary>
    private const float Reach = 2;

    public float MovementSpeed = 5;
    public SceneObject? Camera;
    public float UpSpeed = 15;

    /// <summary>The present vertical speed.</summary>
    public float Upvelovity;

    public float Gravity = 5;
    public int JumpsLeft = 2;

    protected override void OnFrame()
    {
        var (start, seconds) = (Transform.Position, Clock.FrameTime);
        var place = start;
        if (Devices.KeyHeld(Key.A) || Devices.KeyHeld(Key.Left) && place.X > 2)
            Walk(-Vector3.UnitX, 180);
        if (Devices.KeyHeld(Key.D) || Devices.KeyHeld(Key.Right) && place.X < 124)
            Walk(Vector3.UnitX, 0);
        if (JumpsLeft > 0 && (Devices.KeyDown(Key.W) || Devices.KeyDown(Key.Space) || Devices.KeyDown(Key.Up)))
            (JumpsLeft, Upvelovity) = (JumpsLeft - 1, UpSpeed);

        if (place.Y <= 128)
        {
            // Only on the way up: under a ceiling the speed would otherwise flip in every frame.
            if (Upvelovity > 0 && Collider.Raycast(start, Vector3.UnitY, Reach) is not null)
                Upvelovity = -Upvelovity;
            place.Y += Upvelovity * seconds;
        }
        if (Collider.Raycast(place, -Vector3.UnitY, Reach) is { } floor)
            (JumpsLeft, Upvelovity, place.Y) = (2, 0, place.Y - floor + Reach);
        else
            Upvelovity -= Gravity * seconds;

        Transform.Position = new(Math.Clamp(place.X, 1, 127), Math.Clamp(place.Y, 1, 127), place.Z);
        Camera?.Transform.Position = Slerp(Camera.Transform.Position, Transform.Position - Vector3.UnitZ, MathF.Min(seconds * 15, 1));

        void Walk(Vector3 way, float yaw)
        {
            Transform.Rotation = Rotations.Euler(0, yaw, 0);
            if (Collider.Raycast(start, way, Reach) is null)
                place += way * MovementSpeed * seconds;
        }
    }

    // Turns about the origin, while the distance from it changes evenly.
    private static Vector3 Slerp(Vector3 from, Vector3 to, float t)
    {
        var turn = Rotations.Slerp(Rotations.Look(from), Rotations.Look(to), t);
        return Vector3.Transform(Vector3.UnitZ, turn) * float.Lerp(from.Length(), to.Length(), t);
    }
}
