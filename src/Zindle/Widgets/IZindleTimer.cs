namespace ZindleTools.UI;

/// <summary>A clock that counts down or up. Setting it does not start it.</summary>
public interface IZindleTimer
{
    /// <summary>Seconds left, or passed when counting up.</summary>
    double Timer { get; }

    void StartTimer();
    void StopTimer();

    /// <summary>Sets the time until a moment, or since it when counting up.</summary>
    void SetTimer(DateTime utc, bool countDown);
    void SetTimer(TimeSpan span, bool countDown);
    void SetTimer(float seconds, bool countDown);
    void SetTimer(double seconds, bool countDown);
    void SetTimer(DateTime utc);
    void SetTimer(TimeSpan span);
    void SetTimer(float seconds);
    void SetTimer(double seconds);

    /// <summary>Ends a count-down before its time.</summary>
    void InvokeEarly();

    void AddOnTimeCompleteListener(Action callback);
    void RemoveOnTimeCompleteListener(Action callback);
}
