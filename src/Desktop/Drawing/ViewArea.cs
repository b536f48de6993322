using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>What a camera sees of the world, and of the ground.</summary>
internal readonly struct ViewArea
{
    private readonly Matrix4x4 _matrix;
    private readonly float _pixel;

    /// <param name="scale">The part of the camera's width and height at which the picture is drawn.</param>
    public ViewArea(Camera camera, float scale)
    {
        _matrix = camera.View * camera.Projection;
        _pixel = 2 / (MathF.Abs(camera.Projection.M22) * camera.PixelSize.Y * scale);
        var (lowest, highest) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        var eye = camera.Transform.Position;
        // The farthest ground that counts, or corners above the horizon would spread the shadow map over the whole world.
        const float farthest = 46;
        for (var i = 0; i < 4; i++)
        {
            var (origin, direction) = camera.ScreenRay(new Vector2(i & 1, i >> 1) * camera.PixelSize);
            var distance = direction.Y < -0.01f ? -origin.Y / direction.Y : farthest;
            var spot = origin + direction * Math.Clamp(distance, 0, farthest + MathF.Abs(eye.Y));
            lowest = Vector2.Min(lowest, new(spot.X, spot.Z));
            highest = Vector2.Max(highest, new(spot.X, spot.Z));
        }
        GroundMiddle = (lowest + highest) / 2;
        GroundReach = Math.Clamp(MathF.Max(highest.X - lowest.X, highest.Y - lowest.Y) / 2 + 1, 3, 40);
    }

    public Vector2 GroundMiddle { get; }

    /// <summary>Half the edge of a square that holds the visible ground.</summary>
    public float GroundReach { get; }

    /// <summary>Metres that one pixel covers where a thing is.</summary>
    public float PixelAt(in Bounds bounds) => _pixel * Vector4.Transform(new Vector4(bounds.Center, 1), _matrix).W;

    public bool Sees(in Bounds bounds)
    {
        var (center, extents) = (bounds.Center, bounds.Extents);
        Span<int> outside = stackalloc int[5];
        for (var i = 0; i < 8; i++)
        {
            var corner = center + extents * new Vector3((i & 1) * 2 - 1, (i & 2) - 1, (i >> 2) * 2 - 1);
            var p = Vector4.Transform(new Vector4(corner, 1), _matrix);
            if (p.X < -p.W)
                outside[0]++;
            if (p.X > p.W)
                outside[1]++;
            if (p.Y < -p.W)
                outside[2]++;
            if (p.Y > p.W)
                outside[3]++;
            if (p.Z < 0)
                outside[4]++;
        }
        return !outside.Contains(8);
    }

    public bool ShadowReaches(in Bounds bounds)
    {
        var slide = Sun.Direction / Sun.Direction.Y * MathF.Max(bounds.Center.Y, 0);
        var reach = GroundReach + MathF.Max(bounds.Size.X, MathF.Max(bounds.Size.Y, bounds.Size.Z));
        return MathF.Abs(bounds.Center.X - slide.X - GroundMiddle.X) < reach && MathF.Abs(bounds.Center.Z - slide.Z - GroundMiddle.Y) < reach;
    }
}
