using System.Reflection;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Lets behaviours listen to the events of the match.</summary>
public static class SimulationEvents
{
    /// <summary>Hears every event of a class until the behaviour is disabled or destroyed.</summary>
    public static void Listen<TEvent>(this Behaviour behaviour, Action<TEvent> listener, Until until = Until.Disabled) where TEvent : SimulationEvent =>
        behaviour.Listen(Callback<TEvent>.Instance, listener, until);

    /// <summary>Removes all listeners of all event classes.</summary>
    internal static void ClearListeners()
    {
        foreach (var callback in Callbacks.Values)
            callback.SetValue(null, null);
    }

    private static Dictionary<Type, FieldInfo> Callbacks { get; } = typeof(FrameEvents).Assembly.GetTypes()
        .Where(type => type.IsSubclassOf(typeof(SimulationEvent)))
        .ToDictionary(type => type, type => type.GetField(nameof(EventOnGameEnded.OnRaised), BindingFlags.Public | BindingFlags.Static)!);

    /// <summary>The static callback of one event class.</summary>
    private sealed class Callback<TEvent> : IListenable<Action<TEvent>>
    {
        public static readonly Callback<TEvent> Instance = new();

        private readonly FieldInfo _onRaised = Callbacks[typeof(TEvent)];

        public void AddListener(Action<TEvent> listener) => _onRaised.SetValue(null, (Action<TEvent>?)_onRaised.GetValue(null) + listener);

        public void RemoveListener(Action<TEvent> listener) => _onRaised.SetValue(null, (Action<TEvent>?)_onRaised.GetValue(null) - listener);
    }
}
