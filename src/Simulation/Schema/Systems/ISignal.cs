namespace Thornmaw.Simulation;

/// <summary>What all signal interfaces have in common: the place of the listening system in the order.</summary>
public interface ISignal
{
    int RuntimeIndex { get; }
}
