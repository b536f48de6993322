using Thornmaw.Lockstep;
using Thornmaw.Simulation.Authoring;
using static Thornmaw.Simulation.Campaign.CampaignDirectories;

namespace Thornmaw.Simulation.Campaign.Editor;

/// <summary>The value of a port that takes no connection.</summary>
public sealed class UnusableConnector : BaseConnector;

/// <summary>Something that a step does. An input can be connected only if this kind of action uses it.</summary>
public sealed class ActionNode : Node
{
    [Input(Inline = typeof(DescriptionNode), Single = true)] public UnusableConnector? descriptionInput;
    [Input(Inline = typeof(PositionNode), Single = true)] public UnusableConnector? positionInput;
    [Input(Inline = typeof(UIGroupNode), Single = true)] public UnusableConnector? uiGroupInput;
    [Input(Inline = typeof(KillTypeNode), Single = true)] public UnusableConnector? killTargetInput;
    [Input(Inline = typeof(GrantRewardNode), Single = true)] public UnusableConnector? rewardInput;
    [Input(Inline = typeof(AnimationNameNode), Single = true)] public UnusableConnector? animationNameInput;
    [Input(Inline = typeof(CampDataNode), Single = true)] public UnusableConnector? campDataInput;
    [Output] public BaseAction? actionOuput;
    public ActionType type;

    public BaseAction action { get; } = new() { uiGroup = UIGroup.None };

    public string description { get; private set; } = "";

    public RewardItem? reward { get; private set; }

    public string animationName { get; private set; } = "";

    /// <summary>The first input that this kind of action needs but that isn't connected; null when nothing is missing.</summary>
    public string? MissingInput => Ports.Values.FirstOrDefault(port =>
        port.Direction == PortDirection.Input && port.ValueType != typeof(UnusableConnector) && !port.IsConnected)?.Name;

    public override object GetValue(NodePort port) => action;

    public override void ForceUpdate()
    {
        action.type = type;
        if (Opens(nameof(descriptionInput), typeof(string), ActionType.NextUI))
            description = Pull(nameof(descriptionInput), description);
        if (Opens(nameof(rewardInput), typeof(RewardItem), ActionType.GrantReward))
            reward = Pull(nameof(rewardInput), reward);
        if (Opens(nameof(animationNameInput), typeof(string), ActionType.StartAnimation))
            animationName = Pull(nameof(animationNameInput), animationName);

        action.position = Opens(nameof(positionInput), typeof(FPVector2), ActionType.SetMovementTargetLocation)
            ? Pull(nameof(positionInput), action.position)
            : default;
        action.uiGroup = Opens(nameof(uiGroupInput), typeof(UIGroup), ActionType.HideUIGroup, ActionType.ShowUIGroup)
            ? Pull(nameof(uiGroupInput), action.uiGroup)
            : UIGroup.None;
        action.killTargetType = Opens(nameof(killTargetInput), typeof(KillTargetType), ActionType.SetKillTarget)
            ? Pull(nameof(killTargetInput), action.killTargetType)
            : KillTargetType.None;
        if (Opens(nameof(campDataInput), typeof(CampTypeData), ActionType.ForceSpawnCampType))
            PullCamp();
    }

    /// <summary>Lets the port take a value only for the kinds of action that use it.</summary>
    private bool Opens(string port, Type value, params ReadOnlySpan<ActionType> users)
    {
        var isOpen = users.Contains(type);
        Port(port).ValueType = isOpen ? value : typeof(UnusableConnector);
        return isOpen;
    }

    private T Pull<T>(string port, T kept) => Port(port).GetInputValue(kept);

    private void PullCamp()
    {
        if (!Port(nameof(campDataInput)).IsConnected)
        {
            SimulationLog.Warning("Input is not connected for ForceSpawnCampType");
            return;
        }

        var camp = Pull(nameof(campDataInput), new CampTypeData());
        action.ObjectivePointType = camp.ObjectivePointType;
        action.PointIndex = camp.Index;
        action.CampTypeName = camp.CampTypeName;
    }
}
