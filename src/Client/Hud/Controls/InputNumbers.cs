using System.Numerics;
using Thornmaw.Lockstep;

namespace Thornmaw.Client;

/// <summary>Converts the player's input to the fixed-point numbers of the match.</summary>
internal static class InputNumbers
{
    public static FPVector2 ToFixed(this Vector2 vector) => new(FP.FromDouble(vector.X), FP.FromDouble(vector.Y));

    public static FPVector3 ToFixed(this Vector3 vector) => new(FP.FromDouble(vector.X), FP.FromDouble(vector.Y), FP.FromDouble(vector.Z));

    /// <summary>The vector itself, or one of length 1 when it is longer.</summary>
    public static Vector2 ClampedToOne(this Vector2 vector) => vector.LengthSquared() > 1 ? Vector2.Normalize(vector) : vector;
}
