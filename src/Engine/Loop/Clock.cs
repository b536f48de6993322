namespace Thornmaw.Engine;

/// <summary>The clocks that everything on screen runs by. They stand still between frames.</summary>
public static class Clock
{
    private static TimeProvider _real = TimeProvider.System;
    private static long _start = TimeProvider.System.GetTimestamp();

    /// <summary>Seconds since the previous frame, times <see cref="Scale"/>.</summary>
    public static float FrameTime { get; private set; }

    public static float UnscaledFrameTime { get; private set; }

    /// <summary>The frame time, smoothed over the last frames.</summary>
    public static float SmoothFrameTime { get; private set; }

    /// <summary>Scaled seconds since the first frame.</summary>
    public static double Now { get; private set; }

    public static double UnscaledNow { get; private set; }

    /// <summary>Scaled seconds since a scene was last loaded with <see cref="SceneLoadMode.Single"/>.</summary>
    public static double SinceSceneLoad => Now - _sceneLoadedAt;

    /// <summary>Real seconds since the program started; the only clock that moves within a frame.</summary>
    public static double RealSinceStart => _real.GetElapsedTime(_start).TotalSeconds;

    /// <summary>The date and time in UTC.</summary>
    public static DateTime UtcNow => _real.GetUtcNow().UtcDateTime;

    /// <summary>Where real time comes from. Tests put a clock of their own here.</summary>
    public static TimeProvider Real
    {
        get => _real;
        set => (_real, _start) = (value, value.GetTimestamp());
    }

    public static float Scale { get; set; } = 1;

    public static long FrameCount { get; private set; }

    private static double _sceneLoadedAt;

    internal static void Advance(float seconds)
    {
        FrameCount++;
        UnscaledFrameTime = seconds;
        FrameTime = seconds * Scale;
        SmoothFrameTime = FrameCount == 1 ? FrameTime : SmoothFrameTime + (FrameTime - SmoothFrameTime) * 0.2f;
        Now += FrameTime;
        UnscaledNow += seconds;
    }

    internal static void SceneLoaded() => _sceneLoadedAt = Now;

    internal static void Reset()
    {
        if (_real != TimeProvider.System)
            Real = TimeProvider.System;
        (FrameTime, UnscaledFrameTime, SmoothFrameTime, Now, UnscaledNow, _sceneLoadedAt, FrameCount, Scale) =
            (0, 0, 0, 0, 0, 0, 0, 1);
    }
}
