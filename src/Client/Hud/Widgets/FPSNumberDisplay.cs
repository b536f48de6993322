using Thornmaw.Client;
using Thornmaw.Engine;
using ZindleTools.UI;

namespace Thornmaw;

/// <summary>Measures how many frames a second are drawn, and shows it in a colour that says whether that is enough.</summary>
public sealed class FPSNumberDisplay : Behaviour
{
    private const int EnoughFrames = 45;
    private const int EnoughWhenSaving = 24;

    /// <summary>Measures without showing anything.</summary>
    public bool justCalculate;

    public float secondsPerFpsMeasure = 0.75f;
    public InterpelatedTextCounter? fpsCounter;

    /// <summary>The unit beside the number.</summary>
    public Text? m_Text;

    public Color goodCol = new(0, 1, 0);
    public Color badCol = new(1, 0, 0);

    private int framesSinceLastMeasure;
    private double nextMeasureTimeStamp;

    /// <summary>The last measurement.</summary>
    public static int fps { get; private set; }

    public static int GetFPS() => fps;

    /// <summary>The frame rate worked out from the last frame alone.</summary>
    public static int FPS() => Clock.UnscaledFrameTime > 0 ? (int)(1 / Clock.UnscaledFrameTime) : 0;

    public Color GetColor(float frameRate) =>
        frameRate >= (BatterySaverToggle.BatterySaveOn ? EnoughWhenSaving : EnoughFrames) ? goodCol : badCol;

    protected override void OnEnabled() => nextMeasureTimeStamp = Clock.Now + secondsPerFpsMeasure;

    protected override void OnLateFrame()
    {
        framesSinceLastMeasure++;
        if (Clock.Now <= nextMeasureTimeStamp)
            return;
        fps = (int)(framesSinceLastMeasure / secondsPerFpsMeasure);
        (framesSinceLastMeasure, nextMeasureTimeStamp) = (0, Clock.Now + secondsPerFpsMeasure);
        if (!justCalculate && Clock.SmoothFrameTime > 0)
            Show(1 / Clock.SmoothFrameTime);
    }

    private void Show(float frameRate)
    {
        var colour = GetColor(frameRate);
        if (fpsCounter.IsAlive())
        {
            fpsCounter.SetCurrentValue((int)MathF.Round(frameRate));
            if (fpsCounter.textMesh.IsAlive())
                fpsCounter.textMesh.Color = colour;
        }
        if (m_Text.IsAlive())
            m_Text.Color = colour;
    }
}
