using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Campaign;

/// <summary>The form in which a script is stored, and the compiler that makes steps of it.</summary>
public static class CampaignDirectories
{
    public enum QualifierType
    {
        AllOrNothing = 0,
    }

    /// <summary>Every condition; each names its class.</summary>
    public enum ScorerType
    {
        WaitForContinue = 0,
        WaitToReachLocation = 1,
        WaitForTargetKilled = 2,
        WaitForTargetRespawned = 3,
        WaitForAnimationContinue = 4,
    }

    /// <summary>Every action; each names its class.</summary>
    public enum ActionType
    {
        NullAction = 0,
        NextUI = 1,
        SetWaitForContinue = 2,
        HideUIGroup = 3,
        ShowUIGroup = 4,
        SetMovementTargetLocation = 5,
        SetWaitForAnyInput = 6,
        SetKillTarget = 7,
        EnablePlayerInput = 8,
        DisablePlayerInput = 9,
        ForceEnablePrimaryAbility = 10,
        ResetKillTarget = 11,
        ForceRespawn_TargetCamp = 12,
        ForceStopAutoAttack = 13,
        StartAnimation = 14,
        GrantReward = 15,
        SetClearContinue = 16,
        ResetAnimationComplete = 17,
        ForceSpawnCampType = 18,
    }

    public class BaseConnector;

    /// <summary>A step.</summary>
    public sealed class BaseQualifier : BaseConnector
    {
        public QualifierType type;
        public List<BaseScorer> scorers = [];
        public List<BaseAction> actions = [];
    }

    public sealed class BaseScorer : BaseConnector
    {
        public ScorerType type;
    }

    /// <summary>An action with everything that any kind of action may need to know.</summary>
    public sealed class BaseAction : BaseConnector
    {
        public ActionType type;
        public FPVector2 position;
        public UIGroup uiGroup;
        public KillTargetType killTargetType;
        public MapObjectivePoints ObjectivePointType;
        public int PointIndex;
        public string CampTypeName = "";
    }

    /// <exception cref="InvalidDataException">A record is of no known kind.</exception>
    public static IQualifier[] CompileCampaign(List<BaseQualifier> script)
    {
        var steps = new IQualifier[script.Count];
        for (var i = 0; i < steps.Length; i++)
        {
            try
            {
                steps[i] = GetQualifier(script[i]);
            }
            catch (InvalidDataException mistake)
            {
                throw new InvalidDataException($"Step {i}: {mistake.Message}", mistake);
            }
        }

        return steps;
    }

    public static IQualifier GetQualifier(BaseQualifier record) => record.type == QualifierType.AllOrNothing
        ? new AllOrNothing(record.scorers.ConvertAll(GetScorer)) { action = GetAction(record.actions) }
        : throw new InvalidDataException($"{record.type} is no kind of step.");

    public static IAction? GetAction(List<BaseAction> records) => records.Count switch
    {
        0 => null,
        1 => GetActionByType(records[0]),
        _ => new CompositeAction(records.ConvertAll(GetActionByType)),
    };

    public static IScorer GetScorer(BaseScorer record) => record.type switch
    {
        ScorerType.WaitForContinue => new WaitForContinue(),
        ScorerType.WaitToReachLocation => new WaitToReachLocation(),
        ScorerType.WaitForTargetKilled => new WaitForTargetKilled(),
        ScorerType.WaitForTargetRespawned => new WaitForTargetRespawned(),
        ScorerType.WaitForAnimationContinue => new WaitForAnimationContinue(),
        _ => throw new InvalidDataException($"{record.type} is no kind of condition."),
    };

    public static IAction GetActionByType(BaseAction record) => record.type switch
    {
        ActionType.NullAction => new NullAction(),
        ActionType.NextUI => new NextUI(),
        ActionType.SetWaitForContinue => new SetWaitForContinue(),
        ActionType.HideUIGroup => new HideUIGroup(record.uiGroup),
        ActionType.ShowUIGroup => new ShowUIGroup(record.uiGroup),
        ActionType.SetMovementTargetLocation => new SetMovementTargetLocation(record.position),
        ActionType.SetWaitForAnyInput => new SetWaitForAnyInput(),
        ActionType.SetKillTarget => new SetKillTarget(record.killTargetType),
        ActionType.EnablePlayerInput => new EnablePlayerInput(),
        ActionType.DisablePlayerInput => new DisablePlayerInput(),
        ActionType.ForceEnablePrimaryAbility => new ForceEnablePrimaryAbility(),
        ActionType.ResetKillTarget => new ResetKillTarget(),
        ActionType.ForceRespawn_TargetCamp => new ForceRespawn_TargetCamp(),
        ActionType.ForceStopAutoAttack => new ForceStopAutoAttack(),
        ActionType.StartAnimation => new StartAnimation(),
        ActionType.GrantReward => new GrantReward(),
        ActionType.SetClearContinue => new SetClearContinue(),
        ActionType.ResetAnimationComplete => new ResetAnimationComplete(),
        ActionType.ForceSpawnCampType => GetForceSpawnCampType(record),
        _ => throw new InvalidDataException($"{record.type} is no kind of action."),
    };

    private static ForceSpawnCampType GetForceSpawnCampType(BaseAction record)
    {
        SimulationLog.Info($"Assignment OPT:{record.ObjectivePointType}, Index: {record.PointIndex} ");
        return new(record.ObjectivePointType, record.PointIndex);
    }
}
