using static Thornmaw.Simulation.AI.AIDirectories.Serialized;

namespace Thornmaw.Simulation.Authoring;

/// <summary>Puts a graph into a brain's asset. Linked graphs go into the same asset.</summary>
public static class BrainExport
{
    /// <exception cref="GraphException">The graph makes no sense; the message names the node.</exception>
    public static void Export(UtilityAI graph, AIData data)
    {
        var root = Collect(graph, data.allSelectors, []);
        data.BaseSelector = root.selector;
        try
        {
            data.CompileAI();
        }
        catch (InvalidDataException mistake)
        {
            throw new GraphException(root, mistake.Message.TrimEnd('.'));
        }
    }

    /// <summary>Updates all nodes, selectors first because actions need their numbers, and lists the selectors by number.</summary>
    private static RootSelectorNode Collect(UtilityAI graph, List<BaseSelector> all, Dictionary<UtilityAI, int> linked)
    {
        graph.ForceUpdate();
        graph.SelectorCount = all.Count;
        RootSelectorNode? root = null;
        foreach (var node in graph.Nodes.OfType<RootSelectorNode>())
        {
            node.ForceUpdate();
            node.selector.Name = node.Name;
            if (node is SelectorNode)
                all.Add(node.selector);
            else if (root == null)
                root = node;
            else
                throw new GraphException(node, "a graph has one root selector, and this is the second");
        }

        if (root == null)
            throw new FormatException("The graph has no root selector.");

        foreach (var node in graph.Nodes.Where(node => node is not RootSelectorNode))
        {
            node.ForceUpdate();
            if (node is SelectorActionNode { curType: SelectorActionNodeType.None })
                throw new GraphException(node, "it leads to no selector");
        }

        foreach (var link in graph.Nodes.OfType<SelectorActionNode>().Where(node => node.curType == SelectorActionNodeType.AILink))
            link.action.connectedSelectorID = Include(link, all, linked);
        return root;
    }

    private static int Include(SelectorActionNode link, List<BaseSelector> all, Dictionary<UtilityAI, int> linked)
    {
        var graph = link.connectedLinkNode!.AILink ?? throw new GraphException(link.connectedLinkNode, "it names no graph");
        if (linked.TryGetValue(graph, out var known))
            return known;
        // The linked graph's root takes its number before the selectors of that graph take theirs.
        var index = linked[graph] = all.Count;
        all.Add(new BaseSelector());
        var root = Collect(graph, all, linked).selector;
        (root.Index, root.Name) = (index, link.connectedLinkNode.Name);
        all[index] = root;
        return index;
    }
}
