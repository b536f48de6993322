namespace Thornmaw.Client;

/// <summary>Whether a match still has to wait for a player.</summary>
public enum ReadyState
{
    Loading = 0,
    Disconnected = 1,
    Ready = 2,
}

/// <summary>What this machine has heard of a player who loads the same match.</summary>
public sealed class PlayerLoadingTracker(DateTime now)
{
    private bool _hasReported;

    /// <summary>When the player's last message came; at first, when the loading began here.</summary>
    public DateTime LastUTCHandshake { get; set; } = now;

    public ReadyState readyState { get; set; }
    public float SceneLoadProgress { get; private set; }

    /// <summary>The smoothed time between two of the player's messages, in milliseconds.</summary>
    public float SmoothPing { get; private set; }

    public void Report(float progress, DateTime now)
    {
        // Machines begin to load at different times, so the wait for the first message says nothing about the connection.
        if (_hasReported)
            SmoothPing = float.Lerp(SmoothPing, (float)(now - LastUTCHandshake).TotalMilliseconds, 0.5f);
        (_hasReported, LastUTCHandshake, SceneLoadProgress) = (true, now, progress);
    }
}
