using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// Converts positions in the world to positions on a canvas that covers the screen, in the canvas's units from its lower left
/// corner. Computed once a frame for everything that floats above characters and places.
/// </summary>
internal readonly struct WorldOverlay
{
    /// <summary>So far off the screen that nothing drawn there can be seen.</summary>
    private static readonly Vector2 BehindCamera = new(-10_000);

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

    /// <summary>Call it in OnLateFrame, after the camera has moved.</summary>
    public static WorldOverlay Of(Camera camera, Canvas canvas)
    {
        if (_latestFor != (Clock.FrameCount, camera, canvas))
            (_latest, _latestFor) = (new(camera, canvas.ScaleFactor), (Clock.FrameCount, camera, canvas));
        return _latest;
    }

    /// <summary>
    /// False for a place so far off the screen that nothing above it could be seen. The margin is larger at the bottom, because
    /// bodies and bars rise above that place.
    /// </summary>
    public bool TryPlace(Vector3 world, out Vector2 place)
    {
        var point = Vector4.Transform(new Vector4(world, 1), _toScreen);
        if (point.W <= 0)
        {
            place = BehindCamera;
            return false;
        }
        // Whole pixels, because the canvas can shift a cached drawing only by those and would have to draw it anew otherwise.
        var pixel = Vector2.Round(new Vector2(point.X, point.Y) / point.W);
        place = pixel / _scale;
        var part = pixel / _screen;
        return part is { X: > -0.05f and < 1.05f, Y: > -0.2f and < 1 };
    }
}
