using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Counts down above a health pot's place until it is back.</summary>
public sealed class HealthPotUIBar : InterfaceBehaviour
{
    public CanvasGroup TimerUIParent = null!;
    public NumberDisplay Timer = null!;

    private HealthPotView? potView;
    private bool isOnScreen = true;
    private int time;

    public HealthPotView? GetTarget() => potView;

    public void SetTarget(HealthPotView pot)
    {
        potView = pot;
        pot.potUIBar = this;
        UpdateTimer(0);
    }

    /// <param name="seconds">0 when there is nothing to wait for.</param>
    public void UpdateTimer(int seconds)
    {
        time = seconds;
        if (seconds > 0)
            Timer.DisplayNumber(seconds);
        Show();
    }

    public void OnScreen(bool on)
    {
        isOnScreen = on;
        Show();
    }

    private void Show() => TimerUIParent.Alpha = time > 0 && isOnScreen ? 1 : 0;
}
