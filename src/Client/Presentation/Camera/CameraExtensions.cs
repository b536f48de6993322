using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Turns places of the world into places on the screen and back.</summary>
public static class CameraExtensions
{
    /// <summary>Transforms places of the world to pixels of the screen; x and y are still to be divided by w.</summary>
    public static Matrix4x4 GetWorldToScreenMatrix(this Camera camera)
    {
        var size = camera.PixelSize;
        return camera.View * camera.Projection * Matrix4x4.CreateScale(0.5f, 0.5f, 0.5f) * Matrix4x4.CreateTranslation(0.5f, 0.5f, 0)
            * Matrix4x4.CreateScale(size.X, size.Y, 0);
    }

    /// <summary>The depth goes from -1 at the near plane to 1 at the far plane.</summary>
    public static Vector3 WorldToNormalizedViewportPoint(this Camera camera, Vector3 point)
    {
        var seen = camera.WorldToViewport(point);
        var (near, far) = (camera.Near, camera.Far);
        return seen with
        {
            Z = camera.Orthographic
                ? (seen.Z - near) * 2 / (far - near) - 1
                : (far + near) / (far - near) - 2 * far * near / (far - near) / seen.Z,
        };
    }

    public static Vector3 NormalizedViewportToWorldPoint(this Camera camera, Vector3 point)
    {
        var (near, far) = (camera.Near, camera.Far);
        return camera.ViewportToWorld(point with
        {
            Z = camera.Orthographic
                ? (point.Z + 1) * (far - near) / 2 + near
                : -2 * far * near / (far - near) / (point.Z - (far + near) / (far - near)),
        });
    }
}
