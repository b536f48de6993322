using System.Numerics;
using Thornmaw.Engine;

namespace ZindleTools.Utilities;

/// <summary>Takes placement matrices apart and gives them to transforms.</summary>
public static class MatrixExtensions
{
    public static Vector3 GetScale(this Matrix4x4 matrix) =>
        new(matrix.GetRow(0).Length(), matrix.GetRow(1).Length(), matrix.GetRow(2).Length());

    public static Quaternion GetRotation(this Matrix4x4 matrix) =>
        Rotations.Look(matrix.GetRow(2).AsVector3(), matrix.GetRow(1).AsVector3());

    public static Vector3 GetPosition(this Matrix4x4 matrix) => matrix.Translation;

    public static void SetLocalMatrix(this Transform transform, Matrix4x4 matrix)
    {
        transform.LocalScale = matrix.GetScale();
        transform.LocalRotation = matrix.GetRotation();
        transform.LocalPosition = matrix.GetPosition();
    }

    public static void SetWorldMatrix(this Transform transform, Matrix4x4 matrix)
    {
        var (scale, above) = (matrix.GetScale(), transform.Parent?.WorldScale ?? Vector3.One);
        transform.LocalScale = new(Part(scale.X, above.X), Part(scale.Y, above.Y), Part(scale.Z, above.Z));
        transform.Rotation = matrix.GetRotation();
        transform.Position = matrix.GetPosition();

        static float Part(float whole, float above) => above == 0 ? 0 : whole / above;
    }

    public static Matrix4x4 GetWorldToPivotMatrix(this RectTransform rectangle) =>
        Matrix4x4.CreateTranslation(AnchoredPlace(rectangle)) * rectangle.WorldToLocal;

    /// <summary>The way back from <see cref="GetWorldToPivotMatrix"/>.</summary>
    public static Matrix4x4 GePivotToWorldMatrix(this RectTransform rectangle) =>
        rectangle.LocalToWorld * Matrix4x4.CreateTranslation(-AnchoredPlace(rectangle));

    private static Vector3 AnchoredPlace(RectTransform rectangle) => new(rectangle.AnchoredPosition, rectangle.LocalPosition.Z);
}
