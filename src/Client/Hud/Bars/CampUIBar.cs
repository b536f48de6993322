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
    private bool isOnScreen = true;

    public CampView? GetTarget() => baseCamp;

    public void SetTarget(CampView camp)
    {
        RectTransform.AnchoredPosition = OutOfSight;
        baseCamp = camp;
        camp.uiBar = this;
        UpdateTimer(0);
    }

    /// <summary>Called in every frame. Only this method shows and hides the countdown.</summary>
    /// <param name="seconds">0 when there is nothing to wait for.</param>
    public void UpdateTimer(int seconds)
    {
        if (seconds > 0)
            timer.DisplayNumber(seconds);
        TimerUIParent.Alpha = seconds > 0 && isOnScreen && baseCamp!.GetIsVisible() ? 1 : 0;
    }

    public void OnScreen(bool on) => isOnScreen = on;
}
