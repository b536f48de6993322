using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Whatever befalls a live ability.</summary>
[Event(0)]
public abstract partial class EventAbilityEvent : SimulationEvent
{
    public EntityRefAbility Ability { get; internal set; }
}

/// <summary>Whatever befalls a camp.</summary>
[Event(6)]
public abstract partial class EventCampEvent : SimulationEvent
{
    public EntityRefCamp Camp { get; internal set; }
}

/// <summary>Whatever the tutorial's script tells the interface.</summary>
[Event(10)]
public abstract partial class EventCampaignEvent : SimulationEvent;

/// <summary>Whatever befalls a character.</summary>
[Event(29)]
public abstract partial class EventCharacterEvent : SimulationEvent
{
    public EntityRefCharacter Character { get; internal set; }
}

/// <summary>Whatever befalls a gate, shield generator or nexus.</summary>
[Event(42)]
public abstract partial class EventOnObjectiveEvent : SimulationEvent
{
    public FPVector2 position { get; internal set; }

    /// <summary>The side that owns the objective.</summary>
    public Team Team { get; internal set; }
}

/// <summary>Whatever befalls a killstreak.</summary>
[Event(52)]
public abstract partial class EventKillstreakEvent : SimulationEvent
{
    public EntityRef owner { get; internal set; }
    public EntityRefKillstreak killstreak { get; internal set; }
}
