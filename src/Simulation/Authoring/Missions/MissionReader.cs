using System.Text.Json.Nodes;
using Thornmaw.Simulation.Authoring;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Simulation.Campaign.Editor;

/// <summary>Reads a mission's graph: a list of steps, each of which leads to the next.</summary>
public static class MissionReader
{
    /// <exception cref="FormatException">The text makes no graph; the message names the node.</exception>
    public static CampaignData Read(ContentFile file)
    {
        var graph = new CampaignGraph();
        var reader = new GraphText(graph, (user, name) => throw new GraphException(user, $"steps follow each other by their order; '#{name}' leads nowhere"));
        RootQualifierNode? last = null;
        var text = GraphText.Parse(file);
        foreach (var step in GraphText.Part<JsonArray>(text, "steps") ?? [])
        {
            var node = last == null ? new RootQualifierNode() : new QualifierNode();
            node.Name = $"step {graph.Nodes.OfType<RootQualifierNode>().Count()}";
            reader.Fill(graph.Add(node), step);
            if (last != null)
                last.Port(nameof(last.nextConnector)).Connect(node.Port(nameof(QualifierNode.previousConnector)));
            last = node;
        }

        var data = GraphText.ReadRest<CampaignData>(text, "steps");
        MissionExport.Export(graph, data);
        return data;
    }
}
