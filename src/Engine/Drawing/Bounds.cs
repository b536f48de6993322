using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>An axis-aligned box.</summary>
public readonly record struct Bounds(Vector3 Center, Vector3 Size)
{
    public Vector3 Extents => Size / 2;

    public static Bounds Between(Vector3 lowest, Vector3 highest) => new((lowest + highest) / 2, highest - lowest);

    /// <summary>The axis-aligned box around this one after a transformation.</summary>
    public Bounds Transformed(in Matrix4x4 matrix)
    {
        var (x, y, z) = (Size.X * new Vector3(matrix.M11, matrix.M12, matrix.M13), Size.Y * new Vector3(matrix.M21, matrix.M22, matrix.M23),
            Size.Z * new Vector3(matrix.M31, matrix.M32, matrix.M33));
        return new(Vector3.Transform(Center, matrix), Vector3.Abs(x) + Vector3.Abs(y) + Vector3.Abs(z));
    }
}
