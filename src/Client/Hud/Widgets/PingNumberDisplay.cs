using Thornmaw.Client;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using ZindleTools.UI;

namespace Thornmaw;

/// <summary>Shows how long messages take to the relay and back, and warns when that is long or nothing arrives any more.</summary>
public sealed class PingNumberDisplay : Behaviour
{
    private const double Period = 0.25;

    public InterpelatedTextCounter? pingCounter;
    public int maxVisiblePing = 99999;

    /// <summary>Seen while nothing arrives.</summary>
    public CanvasGroup? packetLossImage;

    /// <summary>Seen while messages take long.</summary>
    public Image? ImagePingNotfy;

    public int minPing = 210;

    private double pingNextPeriod;
    private int lastTimeStamp = -1;

    protected override void OnFirstFrame()
    {
        pingNextPeriod = Clock.RealSinceStart + 1;
        if (LockstepGame.RuntimeConfig?.GameMode == GameMode.Multiplayer)
            return;
        ShowLoss(false);
        SceneObject.SetActive(false);
    }

    protected override void OnFrame()
    {
        if (!LockstepGame.Running || MatchServices.Relay is not { } relay || Clock.RealSinceStart <= pingNextPeriod)
            return;
        pingNextPeriod += Period;
        ShowLoss(relay.LastReceivedStamp == lastTimeStamp);
        lastTimeStamp = relay.LastReceivedStamp;
        var ping = Math.Clamp(relay.RoundTripTime, 0, maxVisiblePing);
        ImagePingNotfy?.SceneObject.SetActive(ping >= minPing);
        if (pingCounter.IsAlive() && (int)pingCounter.CurrentValue != ping)
            pingCounter.SetCurrentValue(ping);
    }

    private void ShowLoss(bool shown)
    {
        if (packetLossImage.IsAlive())
            packetLossImage.Alpha = shown ? 1 : 0;
    }
}
