using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Shows developers how far this machine predicts, and how long the relay takes to answer.</summary>
public sealed class LockstepStatsDisplay : Behaviour
{
    private const float RefreshSeconds = 0.25f;

    public Text label = null!;

    protected override void OnEnabled() => Repeat(RefreshSeconds, Refresh);

    private void Refresh()
    {
        if (LockstepGame.FramePredicted is { } newest && LockstepGame.FrameVerified is { } verified)
            label.Value = $"tick {newest.Number}, {newest.Number - verified.Number} predicted, round trip {MatchServices.Relay?.RoundTripTime ?? 0} ms";
    }
}
