using Thornmaw.Simulation.Authoring;

namespace Thornmaw.Simulation.Campaign.Editor;

/// <summary>Puts a graph into a mission's asset: the steps in their order, and what the interface shows with each.</summary>
public static class MissionExport
{
    /// <exception cref="GraphException">The graph makes no sense; the message names the node.</exception>
    public static void Export(CampaignGraph graph, CampaignData data)
    {
        foreach (var node in graph.Nodes.Where(node => node is not RootQualifierNode))
            node.ForceUpdate();
        if (graph.Nodes.OfType<ActionNode>().FirstOrDefault(static node => node.MissingInput is not null) is { } bare)
            throw new GraphException(bare, $"{bare.type} needs its {bare.MissingInput}");

        foreach (var step in Steps(graph))
        {
            step.ForceUpdate();
            data.allQualifiers.Add(step.qualifier);
            data.UIDescriptions.Add(step.description);
            data.AnimationNames.Add((step as QualifierNode)?.animationName ?? "");
            data.RewardItems.Add((step as QualifierNode)?.rewardItem);
        }
    }

    private static List<RootQualifierNode> Steps(CampaignGraph graph)
    {
        var all = graph.Nodes.OfType<RootQualifierNode>().ToList();
        var steps = new List<RootQualifierNode>();
        for (var step = all.Find(node => node is not QualifierNode); step != null; step = Next(step))
            steps.Add(step);
        if (all.Find(node => !steps.Contains(node)) is { } lost)
            throw new GraphException(lost, "no step leads to it");
        return steps;
    }

    private static RootQualifierNode? Next(RootQualifierNode step)
    {
        var next = step.Port(nameof(step.nextConnector));
        return next.IsConnected ? (RootQualifierNode)next.Connections[0].Node : null;
    }
}
