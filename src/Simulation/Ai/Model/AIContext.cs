namespace Thornmaw.Simulation.AI;

/// <summary>What scorers and actions may look at while one character thinks.</summary>
public interface IAIContext;

/// <summary>One character's think: who thinks, with which brain, in which frame.</summary>
public sealed class AIContext : IAIContext
{
    public EntityRef self { get; set; }

    public EntityRef utilityAI { get; set; }

    public Frame currentFrame { get; set; } = null!;
}
