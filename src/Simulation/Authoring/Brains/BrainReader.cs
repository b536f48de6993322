using System.Text.Json.Nodes;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Simulation.Authoring;

/// <summary>Reads a brain's graph: its root selector, and by name the selectors that actions refer to.</summary>
public static class BrainReader
{
    /// <param name="file">The graph.</param>
    /// <param name="others">The graphs of other files, which this one may refer to by their names.</param>
    /// <exception cref="FormatException">The text makes no graph; the message names the node.</exception>
    public static AIData Read(ContentFile file, Func<string, ContentFile?> others)
    {
        var text = GraphText.Parse(file);
        var data = GraphText.ReadRest<AIData>(text, "root", "selectors");
        BrainExport.Export(ReadGraph(text, others, []), data);
        return data;
    }

    private static UtilityAI ReadGraph(JsonObject text, Func<string, ContentFile?> others, Dictionary<string, UtilityAI?> linked)
    {
        var graph = new UtilityAI();
        var selectors = GraphText.Part<JsonObject>(text, "selectors") ?? [];
        var nodes = selectors.ToDictionary(entry => entry.Key, entry => graph.Add(new SelectorNode { Name = entry.Key }));
        var reader = new GraphText(graph, (user, name) =>
        {
            var action = graph.Add(new SelectorActionNode { Name = $"{user.Name} → {name}" });
            var end = nodes.TryGetValue(name, out var selector)
                ? selector.Port(nameof(selector.selectorInput))
                : Link(user, name).Port(nameof(AILinkNode.inputConnector));
            action.Port(nameof(action.selectorConnection)).Connect(end);
            return action;
        });

        foreach (var (name, selector) in selectors)
            reader.Fill(nodes[name], selector);
        reader.Fill(graph.Add(new RootSelectorNode { Name = "root" }), text["root"] ?? throw new FormatException("The graph has no root selector."));
        return graph;

        AILinkNode Link(Node user, string name)
        {
            if (!linked.TryGetValue(name, out var other))
            {
                var file = others(name) ?? throw new GraphException(user, $"there is no selector and no graph '{name}'");
                linked[name] = null;
                other = linked[name] = ReadGraph(GraphText.Parse(file), others, linked);
            }

            if (other == null)
                throw new GraphException(user, $"the graph '{name}' leads back here");
            return graph.Add(new AILinkNode { Name = name, AILink = other });
        }
    }
}
