using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Base of the events that concern a live ability.</summary>
[Event(0)]
public abstract partial class EventAbilityEvent : SimulationEvent
{
    public EntityRefAbility Ability { get; internal set; }
}

/// <summary>Base of the events that concern a camp.</summary>
[Event(6)]
public abstract partial class EventCampEvent : SimulationEvent
{
    public EntityRefCamp Camp { get; internal set; }
}

/// <summary>Base of the events by which the tutorial's script controls the interface.</summary>
[Event(10)]
public abstract partial class EventCampaignEvent : SimulationEvent;

/// <summary>Base of the events that concern a character.</summary>
[Event(29)]
public abstract partial class EventCharacterEvent : SimulationEvent
{
    public EntityRefCharacter Character { get; internal set; }
}

/// <summary>Base of the events that concern a gate, shield generator or nexus.</summary>
[Event(42)]
public abstract partial class EventOnObjectiveEvent : SimulationEvent
{
    public FPVector2 position { get; internal set; }

    /// <summary>The side that owns the objective.</summary>
    public Team Team { get; internal set; }
}

/// <summary>Base of the events that concern a killstreak.</summary>
[Event(52)]
public abstract partial class EventKillstreakEvent : SimulationEvent
{
    public EntityRef owner { get; internal set; }
    public EntityRefKillstreak killstreak { get; internal set; }
}
