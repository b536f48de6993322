using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// Where places of the world lie on a canvas that covers the screen, in its units from the lower left corner. Worked out
/// once a frame for everything that floats above somebody.
/// </summary>
internal readonly struct WorldOverlay
{
    private static WorldOverlay _latest;
    private static (long Frame, Camera? Camera, Canvas? Canvas) _latestFor;

    private readonly Matrix4x4 _toScreen;
    private readonly Vector2 _screen;
    private readonly float _scale;

    static WorldOverlay() => GameLoop.WasReset += static () => _latestFor = default;

    private WorldOverlay(Camera camera, float scale)
    {
        _toScreen = camera.GetWorldToScreenMatrix();
        _screen = camera.PixelSize;
        _scale = scale;
    }

    /// <summary>To be asked for when the camera has moved, after all frames.</summary>
    public static WorldOverlay Of(Camera camera, Canvas canvas)
    {
        if (_latestFor != (Clock.FrameCount, camera, canvas))
            (_latest, _latestFor) = (new(camera, canvas.ScaleFactor), (Clock.FrameCount, camera, canvas));
        return _latest;
    }

    /// <summary>
    /// False for what is so far off the screen that nothing above it could be seen. There is more room below, because
    /// everything stands higher than its feet.
    /// </summary>
    public bool TryPlace(Vector3 world, out Vector2 place)
    {
        var point = Vector4.Transform(new Vector4(world, 1), _toScreen);
        if (point.W <= 0)
        {
            place = default;
            return false;
        }
        // Between two pixels, whatever floats would have to be drawn anew on its way.
        var pixel = Vector2.Round(new Vector2(point.X, point.Y) / point.W);
        place = pixel / _scale;
        var part = pixel / _screen;
        return part is { X: > -0.05f and < 1.05f, Y: > -0.2f and < 1 };
    }
}
