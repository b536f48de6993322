using Thornmaw.Simulation;
using ZindleTools.Events;

namespace Thornmaw.Client;

/// <summary>Forwards the events of camps.</summary>
public sealed class LockstepCampEventDistributor : LockstepEntityEventDistributor
{
    public ZindleEventOnCampReward OnCampReward = new();
    public ZindleEventOnCampCaptured OnCampCaptured = new();
    public ZindleEventOnRespawn OnRespawn = new();

    protected override void OnEnabled()
    {
        this.Listen<EventOnCampBoostGranted>(Tell);
        this.Listen<EventOnCampCaptured>(Tell);
        this.Listen<EventOnCampRespawn>(Tell);
    }

    private void Tell(EventOnCampBoostGranted raised)
    {
        if (IsForUs(raised.Camp))
            OnCampReward.Invoke(raised);
    }

    private void Tell(EventOnCampCaptured raised)
    {
        if (IsForUs(raised.Camp))
            OnCampCaptured.Invoke(raised);
    }

    private void Tell(EventOnCampRespawn raised)
    {
        if (IsForUs(raised.Camp))
            OnRespawn.Invoke(raised);
    }

    public sealed class ZindleEventOnCampReward : ZindleEvent<EventOnCampBoostGranted>;
    public sealed class ZindleEventOnCampCaptured : ZindleEvent<EventOnCampCaptured>;
    public sealed class ZindleEventOnRespawn : ZindleEvent<EventOnCampRespawn>;
}
