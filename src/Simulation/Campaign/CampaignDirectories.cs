using Thornmaw.Lockstep;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Simulation.Campaign;

/// <summary>The form in which a script is stored, and the compiler that makes steps of it.</summary>
public static class CampaignDirectories
{
    public enum QualifierType
    {
        AllOrNothing = 0,
    }

    /// <summary>Every condition, by the name of its class.</summary>
    public enum ScorerType
    {
        WaitForContinue = 0,
        WaitToReachLocation = 1,
        WaitForTargetKilled = 2,
        WaitForTargetRespawned = 3,
        WaitForAnimationContinue = 4,
        WaitToReachLight = 5,
    }

    /// <summary>Every action, by the name of its class, whose constructor may take the <see cref="BaseAction"/>.</summary>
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

    public static IScorer GetScorer(BaseScorer record) => NamedParts<IScorer>.Make(record.type);

    public static IAction GetActionByType(BaseAction record) => NamedParts<IAction>.Make(record.type, record);
}
