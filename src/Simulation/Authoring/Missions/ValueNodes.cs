using Thornmaw.Lockstep;
using Thornmaw.Simulation.Authoring;

namespace Thornmaw.Simulation.Campaign.Editor;

// Nodes that hold one value for an action.

/// <summary>A text for the player.</summary>
public sealed class DescriptionNode : Node
{
    [Output] public string? descriptionOutput;
    public string Description = "";

    public override object GetValue(NodePort port) => Description;
}

/// <summary>A place on the map.</summary>
public sealed class PositionNode : Node
{
    [Output] public FPVector2 posOutput;
    public FPVector2 targetPos;

    public override object GetValue(NodePort port) => targetPos;
}

/// <summary>A part of the interface.</summary>
public sealed class UIGroupNode : Node
{
    [Output] public UIGroup posOutput;
    public UIGroup uiGroup;

    public override object GetValue(NodePort port) => uiGroup;
}

/// <summary>A way to choose whom to defeat.</summary>
public sealed class KillTypeNode : Node
{
    [Output] public KillTargetType typeOutput;
    public KillTargetType killType;

    public override object GetValue(NodePort port) => killType;
}

/// <summary>The name of an animation of the interface.</summary>
public sealed class AnimationNameNode : Node
{
    [Output] public string? animationNameOutput;
    public string AnimationName = "";

    public override object GetValue(NodePort port) => AnimationName;
}

/// <summary>A reward.</summary>
public sealed class GrantRewardNode : Node
{
    [Output] public RewardItem? rewardOutput;
    public RewardItem reward = new();

    public override object GetValue(NodePort port) => reward;
}

/// <summary>A point of the map where a camp shall appear.</summary>
public sealed class CampDataNode : Node
{
    [Output] public CampTypeData? campDataOutput;
    public CampTypeData data = new();

    public override object GetValue(NodePort port) => data;
}

/// <summary>Where a camp shall appear: a list of the map's points, and the place in it.</summary>
public sealed class CampTypeData
{
    public MapObjectivePoints ObjectivePointType;
    public int Index;
    public string CampTypeName = "";
}
