using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Sees to it that the client hears each event once, however often its tick is simulated.</summary>
internal sealed class EventDelivery
{
    private readonly Dictionary<int, HashSet<int>[]> _delivered;

    public EventDelivery(int rollbackWindow)
    {
        _delivered = new(rollbackWindow);
        TriggeredSetPool.Init(rollbackWindow);
    }

    /// <param name="isLongPast">Blows that fell minutes ago aren't shown: their effects would take longer than the ticks themselves.</param>
    public void Deliver(Frame frame, bool isLongPast)
    {
        if (!_delivered.Remove(frame.Number, out var delivered))
            delivered = TriggeredSetPool.Alloc();
        // A listener may leave the match, and with it the frame: the rest is nobody's business any more.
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
