using System.Diagnostics.CodeAnalysis;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Searches the events that a frame has raised, for listeners that came too late to hear them.</summary>
public static class LockstepExtensions
{
    /// <summary>Finds the first event of a kind.</summary>
    public static bool HasEvent<T>(this Frame? frame, [NotNullWhen(true)] out T? eventInstance) where T : SimulationEvent
    {
        eventInstance = null;
        if (!LockstepGame.Running)
            return false;
        for (var raised = frame?.EventsHead; raised != null && eventInstance == null; raised = raised.Next)
            eventInstance = raised as T;
        return eventInstance != null;
    }

    public static void InvokeIfHasEvent<T>(this Frame? frame, Action<T>? callback) where T : SimulationEvent
    {
        if (callback == null)
            Log.Error("no callback");
        else if (frame.HasEvent<T>(out var raised))
            callback(raised);
    }

    /// <summary>Empties the list and fills it in the order in which the events were raised.</summary>
    public static void GetAllEventsOfType<T>(this Frame frame, List<T> events) where T : SimulationEvent
    {
        events.Clear();
        for (var raised = frame.EventsHead; raised != null; raised = raised.Next)
        {
            if (raised is T found)
                events.Add(found);
        }
    }

    /// <summary>Listens until the behaviour is disabled, and hears at once what the frame has raised already.</summary>
    public static void LateBind<T>(this Frame? frame, Behaviour listener, Action<T>? callback) where T : SimulationEvent
    {
        if (callback == null)
        {
            Log.Error("no callback");
            return;
        }
        listener.Listen(callback);
        frame.InvokeIfHasEvent(callback);
    }
}
