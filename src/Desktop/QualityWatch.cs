using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Lowers the quality, a level at a time, on a machine that cannot keep up with it.</summary>
public sealed class QualityWatch
{
    /// <summary>Longer than a frame of the battery saver.</summary>
    private const float SlowFrame = 1 / 22f;

    private const float Patience = 1.5f;

    /// <summary>Loading makes single frames of any length, and says nothing about the graphics card.</summary>
    private const float MostOfOneFrame = 0.15f;

    private float _suffered;

    public void Note(float frameSeconds)
    {
        _suffered = frameSeconds > SlowFrame ? _suffered + MathF.Min(frameSeconds, MostOfOneFrame) : MathF.Max(_suffered - frameSeconds * 4, 0);
        if (_suffered < Patience)
            return;
        _suffered = 0;
        Quality.Level--;
    }
}
