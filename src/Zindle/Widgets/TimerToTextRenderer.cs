using Thornmaw.Engine;
using ZindleTools.API;
using ZindleTools.Collections;

namespace ZindleTools.UI;

/// <summary>
/// A timer and the labels that show it. It starts by itself on its first frame unless told otherwise; a count-down that starts
/// without any time ends at once.
/// </summary>
public sealed class TimerToTextRenderer : Behaviour, IZindleTimer
{
    private const double SmallestChange = 0.00001;

    public Text? textMesh;

    /// <summary>Further labels that show the same.</summary>
    public Text[]? textMeshs;

    /// <summary>See <see cref="DateTimeFormatProvider"/>.</summary>
    public string timerFormat = "HH:mm:ss";

    public bool setTimerOnStart;
    public bool runTimerOnStart = true;
    public SerialiableTimeSpan defaultTimer;
    public EngineEvent OnTimeComplete = new();

    [Stored] private bool m_countDown = true;
    private bool runTimer;
    private double timer;
    private char[]? chararray;

    public double Timer => timer;

    private bool HasLabel => textMesh.IsAlive() || textMeshs is not null && Array.Exists(textMeshs, label => label.IsAlive());

    public void StartTimer()
    {
        runTimer = !m_countDown || timer > 0;
        if (!runTimer)
            OnTimeComplete.Invoke();
    }

    public void StopTimer() => runTimer = false;

    public void SetTimer(double seconds, bool countDown)
    {
        m_countDown = countDown;
        seconds = Math.Clamp(double.IsNaN(seconds) ? 0 : seconds, 0, TimeSpan.MaxValue.TotalSeconds);
        if (Math.Abs(seconds - timer) < SmallestChange)
            return;
        timer = seconds;
        SetText(timer);
    }

    public void SetTimer(float seconds, bool countDown) => SetTimer(seconds.Widen(), countDown);
    public void SetTimer(TimeSpan span, bool countDown) => SetTimer(span.TotalSeconds, countDown);

    public void SetTimer(DateTime utc, bool countDown)
    {
        var left = utc - Clock.UtcNow;
        SetTimer(countDown ? left : -left, countDown);
    }

    public void SetTimer(double seconds) => SetTimer(seconds, m_countDown);
    public void SetTimer(float seconds) => SetTimer(seconds, m_countDown);
    public void SetTimer(TimeSpan span) => SetTimer(span, m_countDown);
    public void SetTimer(DateTime utc) => SetTimer(utc, m_countDown);

    public void InvokeEarly()
    {
        timer = 0;
        runTimer = false;
        OnTimeComplete.Invoke();
    }

    public void AddOnTimeCompleteListener(Action callback) => OnTimeComplete.AddListener(callback);

    public void RemoveOnTimeCompleteListener(Action callback) => OnTimeComplete.RemoveListener(callback);

    public void SetText(double seconds)
    {
        if (!HasLabel)
            return;
        DateTimeFormatProvider.ToDistinctCharArray(seconds, timerFormat, ref chararray);
        Draw();
    }

    public void SetText(float seconds) => SetText(seconds.Widen());

    public void SetText(TimeSpan span)
    {
        if (!HasLabel)
            return;
        DateTimeFormatProvider.ToDistinctCharArray(span, timerFormat, ref chararray);
        Draw();
    }

    public void SetText(DateTime moment)
    {
        if (!HasLabel)
            return;
        DateTimeFormatProvider.ToDistinctCharArray(moment, timerFormat, ref chararray);
        Draw();
    }

    /// <summary>Shows a text in place of the time, until the time next changes.</summary>
    public void SetText(string text)
    {
        if (!HasLabel)
            return;
        chararray = text.ToCharArray();
        Draw();
    }

    protected override void OnFirstFrame()
    {
        if (setTimerOnStart)
            SetTimer(defaultTimer.ToTimeSpan());
        if (runTimerOnStart)
            StartTimer();
    }

    protected override void OnFrame()
    {
        if (!runTimer)
            return;
        // Decimal, because thousands of small steps would add up to a visible error otherwise.
        var step = (decimal)Clock.FrameTime;
        timer = (double)((decimal)timer + (m_countDown ? -step : step));
        SetText(timer);
        if (m_countDown && timer <= 0)
            InvokeEarly();
    }

    // Labels compare what they are given, so a second that goes on costs no new layout.
    private void Draw()
    {
        if (textMesh.IsAlive())
            textMesh.SetCharArray(chararray!);
        foreach (var label in textMeshs ?? [])
            if (label.IsAlive())
                label.SetCharArray(chararray!);
    }
}
