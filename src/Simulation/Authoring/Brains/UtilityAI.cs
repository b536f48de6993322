using static Thornmaw.Simulation.AI.AIDirectories;
using static Thornmaw.Simulation.AI.AIDirectories.Serialized;

namespace Thornmaw.Simulation.Authoring;

/// <summary>The graph of a brain.</summary>
public sealed class UtilityAI : NodeGraph
{
    /// <summary>How many selectors have taken their place in the asset's list.</summary>
    public int SelectorCount;

    /// <summary>Begins the numbering of selectors anew.</summary>
    public override void ForceUpdate() => SelectorCount = 0;

    public int GetSelectorNum() => SelectorCount++;
}

/// <summary>The selector that every think begins with.</summary>
public class RootSelectorNode : Node
{
    [Input(Inline = typeof(QualifierNode))] public BaseQualifier? qualifierInputs;
    [Input(Inline = typeof(DefaultQualifierNode), Single = true)] public BaseDefaultQualifier? defaultQualifier;
    public SelectorType type;

    public BaseSelector selector { get; } = new();

    public override void ForceUpdate()
    {
        selector.type = type;
        selector.qualifiers = Port(nameof(qualifierInputs)).GetInputValues<BaseQualifier>();
        selector.defaultQualifier = Port(nameof(defaultQualifier)).GetInputValue(new BaseDefaultQualifier());
    }
}

/// <summary>A selector that actions can leave the choice to.</summary>
public sealed class SelectorNode : RootSelectorNode
{
    [Input] public BaseConnector? selectorInput;

    public override void ForceUpdate()
    {
        selector.Index = ((UtilityAI)Graph).GetSelectorNum();
        base.ForceUpdate();
    }
}

/// <summary>An option of a selector: when it counts, and what it does.</summary>
public sealed class QualifierNode : Node
{
    [Input(Inline = typeof(ScorerNode))] public BaseScorer? scorerInputs;
    [Input(Inline = typeof(ActionNode))] public BaseAction? actionInputs;
    [Output] public BaseQualifier? qualifierOutput;
    public QualifierType type = QualifierType.AllOrNothing;
    public Lockstep.FP score;
    public Lockstep.FP threshold;

    public BaseQualifier qualifier { get; } = new();

    public override object GetValue(NodePort port) => qualifier;

    public override void ForceUpdate()
    {
        qualifier.type = type;
        qualifier.score = score;
        qualifier.threshold = threshold;
        qualifier.scorers = Port(nameof(scorerInputs)).GetInputValues<BaseScorer>();
        qualifier.actions = Port(nameof(actionInputs)).GetInputValues<BaseAction>();
    }
}

/// <summary>What a selector does when no option is better.</summary>
public sealed class DefaultQualifierNode : Node
{
    [Input(Inline = typeof(ActionNode))] public BaseAction? actionInputs;
    [Output] public BaseDefaultQualifier? qualifierOutput;
    public Lockstep.FP score = 1;

    public BaseDefaultQualifier defaultQualifier { get; } = new();

    public override object GetValue(NodePort port) => defaultQualifier;

    public override void ForceUpdate()
    {
        defaultQualifier.score = score;
        defaultQualifier.actions = Port(nameof(actionInputs)).GetInputValues<BaseAction>();
    }
}

/// <summary>A test.</summary>
public sealed class ScorerNode : Node
{
    [Output] public BaseScorer? scorerOutput;
    public ScorerType type;
    public Lockstep.FP score = 1;

    public BaseScorer scorer { get; } = new();

    public override object GetValue(NodePort port) => scorer;

    public override void ForceUpdate()
    {
        scorer.type = type;
        scorer.score = score;
    }
}

/// <summary>Something to do.</summary>
public sealed class ActionNode : Node
{
    [Output] public BaseAction? actionOutput;
    public ActionType type;

    public BaseAction action { get; } = new();

    public override object GetValue(NodePort port) => action;

    public override void ForceUpdate() => action.type = type;
}
