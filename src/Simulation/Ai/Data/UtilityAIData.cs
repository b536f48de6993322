using Thornmaw.Lockstep;
using Thornmaw.Simulation.AI;
using static Thornmaw.Simulation.AI.AIDirectories.Serialized;

namespace Thornmaw.Simulation;

/// <summary>A brain: the decisions that every character of one kind makes, and the lanes that it knows.</summary>
[AssetRef, AssetLink]
public abstract class UtilityAIData : AssetObject
{
    public BaseSelector BaseSelector = new();

    /// <summary>Every selector that an action leads to, by its index.</summary>
    public List<BaseSelector> allSelectors = [];

    /// <summary>How much bots prefer going forward along the lanes.</summary>
    public int WeightConstant = 10;
    public List<PriorityPoint> PriorityPoints = [];

    /// <summary>The compiled tree; null until a match has compiled it.</summary>
    public SelectorBase? RootSelector { get; protected set; }

    public abstract void CompileAI();
}

/// <summary>A brain that was written as a graph.</summary>
public sealed class AIData : UtilityAIData
{
    public override void CompileAI() => RootSelector = AIDirectories.GetSelector(BaseSelector, allSelectors);
}
