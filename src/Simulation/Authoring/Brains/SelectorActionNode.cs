using static Thornmaw.Simulation.AI.AIDirectories;
using static Thornmaw.Simulation.AI.AIDirectories.Serialized;

namespace Thornmaw.Simulation.Authoring;

/// <summary>An action that leaves the choice to another selector, of this graph or of another one.</summary>
public sealed class SelectorActionNode : Node
{
    [Output] public BaseAction? actionOutput;
    [Output(Single = true)] public BaseConnector? selectorConnection;

    public BaseAction action { get; } = new();

    public SelectorNode? connectedNode { get; private set; }

    public AILinkNode? connectedLinkNode { get; private set; }

    public SelectorActionNodeType curType { get; private set; }

    public override object? GetValue(NodePort port) => port.Name == nameof(actionOutput) ? action : null;

    public override void ForceUpdate()
    {
        action.type = ActionType.Selector;
        action.connectedSelectorID = -1;
        connectedNode = null;
        connectedLinkNode = null;
        curType = SelectorActionNodeType.None;
        var connection = Port(nameof(selectorConnection));
        if (!connection.IsConnected)
            return;
        switch (connection.Connections[0].Node)
        {
            case SelectorNode selector:
                connectedNode = selector;
                action.connectedSelectorID = selector.selector.Index;
                curType = SelectorActionNodeType.Selector;
                break;
            case AILinkNode link:
                connectedLinkNode = link;
                curType = SelectorActionNodeType.AILink;
                break;
        }
    }
}

/// <summary>What a <see cref="SelectorActionNode"/> leads to.</summary>
public enum SelectorActionNodeType
{
    None = 0,
    Selector = 1,
    AILink = 2,
}

/// <summary>Stands for the root selector of another graph.</summary>
public sealed class AILinkNode : Node
{
    [Input] public BaseConnector? inputConnector;

    /// <summary>The other graph.</summary>
    public UtilityAI? AILink;
}
