using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Counts down above a camp until it is inhabited again.</summary>
public sealed class CampUIBar : InterfaceBehaviour
{
    private static readonly Vector2 OutOfSight = new(-2000, 0);

    public CanvasGroup TimerUIParent = null!;
    public TimerNumberDisplay timer = null!;

    private CampView? baseCamp;
    private CanvasGroup canvasGroup = null!;
    private bool isOnScreen = true;
    private int time;

    public CampView? GetTarget() => baseCamp;

    public void SetTarget(CampView camp)
    {
        if (baseCamp.IsAlive())
            baseCamp.OnVisionStateChanged.RemoveListener(VisionChange);
        RectTransform.AnchoredPosition = OutOfSight;
        baseCamp = camp;
        canvasGroup = GetComponent<CanvasGroup>()!;
        camp.uiBar = this;
        UpdateTimer(0);
        camp.OnVisionStateChanged.AddListener(VisionChange);
    }

    /// <param name="seconds">0 when there is nothing to wait for.</param>
    public void UpdateTimer(int seconds)
    {
        time = seconds;
        if (seconds > 0)
            timer.DisplayNumber(seconds);
        TimerUIParent.Alpha = seconds > 0 && isOnScreen && baseCamp!.GetIsVisible() ? 1 : 0;
    }

    public void VisionChange(bool on)
    {
        if (time != 0 && (!on || isOnScreen))
            canvasGroup.Alpha = on ? 1 : 0;
    }

    /// <summary>Seen at the next tick of the countdown.</summary>
    public void OnScreen(bool on)
    {
        if (time != 0)
            isOnScreen = on;
    }
}
