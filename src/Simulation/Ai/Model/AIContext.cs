namespace Thornmaw.Simulation.AI;

/// <summary>What scorers and actions may look at while one character thinks.</summary>
public interface IAIContext;

/// <summary>One character's think: who thinks, with which brain, in which frame.</summary>
public sealed class AIContext : IAIContext
{
    public AIContext()
    {
    }

    public AIContext(Frame frame, EntityRef self, EntityRef utilityAI)
    {
        currentFrame = frame;
        this.self = self;
        this.utilityAI = utilityAI;
    }

    public EntityRef self { get; set; }

    public EntityRef utilityAI { get; set; }

    public Frame currentFrame { get; set; } = null!;
}
