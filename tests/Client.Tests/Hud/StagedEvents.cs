using Thornmaw.Simulation;

namespace Thornmaw.Client.Tests.Hud;

/// <summary>Lets the client hear of something between two ticks, without playing until it really happens.</summary>
internal static class StagedEvents
{
    public static void Raise(Action<FrameEvents> happen)
    {
        var frame = LockstepGame.Frame!;
        frame.ReleaseEvents();
        happen(frame.Events);
        for (var raised = frame.EventsHead; raised != null; raised = raised.Next)
            raised.Raise();
        frame.ReleaseEvents();
    }
}
