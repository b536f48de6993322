using Thornmaw.Simulation.Authoring;
using static Thornmaw.Simulation.Campaign.CampaignDirectories;

namespace Thornmaw.Simulation.Campaign.Editor;

/// <summary>The graph of a tutorial's script.</summary>
public sealed class CampaignGraph : NodeGraph;

/// <summary>The first step.</summary>
public class RootQualifierNode : Node
{
    [Input(Inline = typeof(ScorerNode))] public BaseScorer? scorerInputs;
    [Input(Inline = typeof(ActionNode))] public BaseAction? actionInputs;
    [Output(Single = true)] public BaseConnector? nextConnector;
    public QualifierType type;

    public BaseQualifier qualifier { get; } = new();

    /// <summary>The text that the step shows, or nothing.</summary>
    public string description { get; private set; } = "";

    protected IEnumerable<ActionNode> Actions => Port(nameof(actionInputs)).Connections.Select(connection => (ActionNode)connection.Node);

    public override void ForceUpdate()
    {
        qualifier.type = type;
        qualifier.scorers = Port(nameof(scorerInputs)).GetInputValues<BaseScorer>();
        qualifier.actions = Port(nameof(actionInputs)).GetInputValues<BaseAction>();
        description = Actions.FirstOrDefault(node => node.type == ActionType.NextUI)?.description ?? "";
    }
}

/// <summary>Every further step.</summary>
public sealed class QualifierNode : RootQualifierNode
{
    [Input(Single = true)] public BaseConnector? previousConnector;

    /// <summary>What the step gives to the player, or nothing.</summary>
    public RewardItem? rewardItem { get; private set; }

    /// <summary>The animation that the step plays, or nothing.</summary>
    public string animationName { get; private set; } = "";

    public override void ForceUpdate()
    {
        base.ForceUpdate();
        rewardItem = Actions.FirstOrDefault(node => node.type == ActionType.GrantReward)?.reward;
        animationName = Actions.LastOrDefault(node => node.type == ActionType.StartAnimation)?.animationName ?? "";
    }
}

/// <summary>A condition.</summary>
public sealed class ScorerNode : Node
{
    [Output] public BaseScorer? scorerOutput;
    public ScorerType type;

    public BaseScorer scorer { get; } = new();

    public override object GetValue(NodePort port) => scorer;

    public override void ForceUpdate() => scorer.type = type;
}
