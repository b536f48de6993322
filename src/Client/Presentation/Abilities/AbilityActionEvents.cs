using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>What every action hears of its ability: that it strikes, and that it is over.</summary>
public interface IRampUpEvents
{
    void OnAbilityTriggered(EventOnAbilityTriggered triggered);
    void OnAbilityDestroyed(EventOnAbilityDestroyed destroyed);
}

/// <summary>Also hears whom the ability strikes.</summary>
public interface IAttackEvents : IRampUpEvents
{
    void OnAbilityHit(EventOnAbilityHit hit);
}

/// <summary>Also hears that the charge or jump has arrived.</summary>
public interface IMoveAttackEvents : IAttackEvents
{
    void OnMoveAbilityConsumed(EventOnMoveAbilityConsumed consumed);
}
