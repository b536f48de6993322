using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Lowers the quality, a level at a time, on a machine that cannot keep up with it.</summary>
public sealed class QualityWatch
{
    /// <summary>Longer than a frame of the battery saver.</summary>
    private const float SlowFrame = 1 / 22f;

    private const float SlowSecondsBeforeStepDown = 1.5f;

    /// <summary>Loading makes single frames of any length, and says nothing about the graphics card.</summary>
    private const float MostOfOneFrame = 0.15f;

    private float _slowSeconds;

    public void Note(float frameSeconds)
    {
        _slowSeconds = frameSeconds > SlowFrame ? _slowSeconds + MathF.Min(frameSeconds, MostOfOneFrame) : MathF.Max(_slowSeconds - frameSeconds * 4, 0);
        if (_slowSeconds < SlowSecondsBeforeStepDown)
            return;
        _slowSeconds = 0;
        Quality.Level--;
    }
}
