using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Delivers each event to the client once, however often its tick is simulated.</summary>
internal sealed class EventDelivery
{
    private readonly Dictionary<int, HashSet<int>[]> _delivered;

    public EventDelivery(int rollbackWindow)
    {
        _delivered = new(rollbackWindow);
        TriggeredSetPool.Init(rollbackWindow);
    }

    /// <param name="isLongPast">Leaves out abilities and hits, whose effects would slow a session that has to catch up.</param>
    public void Deliver(Frame frame, bool isLongPast)
    {
        if (!_delivered.Remove(frame.Number, out var delivered))
            delivered = TriggeredSetPool.Alloc();
        // A listener may end the match, which clears the current frame. The remaining events are dropped then.
        for (var raised = frame.EventsHead; raised != null && LockstepGame.Frame == frame; raised = raised.Next)
        {
            if (isLongPast && raised is EventOnAbilityUsed or EventOnCharacterHit or EventOnCharacterDamaged)
                continue;
            if (raised.Synced ? frame.IsVerified : delivered[raised.Id].Add(raised.GetHashCode()))
                Raise(raised);
        }
        if (frame.IsVerified)
            TriggeredSetPool.Free(delivered);
        else
            _delivered[frame.Number] = delivered;
    }

    private static void Raise(SimulationEvent raised)
    {
        try
        {
            raised.Raise();
        }
        catch (Exception exception)
        {
            SimulationLog.Error("## Event Callback Threw Exception ##");
            SimulationLog.Exception(exception);
        }
    }
}
