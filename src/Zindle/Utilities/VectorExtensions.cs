using System.Numerics;
using Thornmaw.Engine;

namespace ZindleTools.Utilities;

/// <summary>Colours and rotations as four plain numbers, and back.</summary>
public static class VectorExtensions
{
    public static Color ToColor(this Vector4 vector) => (Color)vector;

    public static Vector4 ToVector4(this Color color) => (Vector4)color;

    public static Vector4 ToVector4(this Quaternion rotation) => new(rotation.X, rotation.Y, rotation.Z, rotation.W);

    /// <summary>Any length will do; a vector without one stands for no rotation.</summary>
    public static Quaternion ToQuaternion(this Vector4 vector)
    {
        if (vector.LengthSquared() < float.Epsilon)
            return Quaternion.Identity;
        var unit = Vector4.Normalize(vector);
        return new(unit.X, unit.Y, unit.Z, unit.W);
    }
}
