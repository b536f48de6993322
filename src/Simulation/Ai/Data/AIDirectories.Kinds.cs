namespace Thornmaw.Simulation.AI;

public static partial class AIDirectories
{
    /// <summary>How a selector picks among its options.</summary>
    public enum SelectorType
    {
        HighestScoreWins = 0,
        FirstScoreWins = 1,
    }

    /// <summary>How an option's score comes about.</summary>
    public enum QualifierType
    {
        Default = 0,
        AllAboveThreshold = 1,
        AllOrNothing = 2,
        FixedScore = 3,
        MinimumOrNothing = 4,
        SumOfAllChildren = 5,
        SumWhileAboveThreshold = 6,
    }

    /// <summary>Every test, by the name of its class.</summary>
    public enum ScorerType
    {
        None = 0,
        IsEnemyInView = 1,
        IsTargetNull = 2,
        IsTargetNotNull = 3,
        IsAITargetNull = 4,
        IsAITargetNotNull = 5,
        IsNotMoving = 6,
        IsNearSpawnLocation = 7,
        IsTargetInView = 8,
        IsWithinCampRange = 9,
        IsOutsideCampRange = 10,
        IsTargetOutsideCampRange = 11,
        IsBeingAttacked = 12,
        IsNearAITargetLocation = 13,
        IsOutsidePetRange = 14,
        IsOwnerTargetDifferent = 15,
        IsOwnerTargetNotNull = 16,
        IsTargetNotOwner = 17,
        IsTargetOwner = 18,
        IsTargetAlive = 19,
        IsTargetTypePlayer = 20,
        IsBeingAttackedByPlayer = 21,
        IsLevelAboveScore = 22,
        IsAnEnemyPlayerDead = 23,
        IsLocalCampAvailable = 24,
        IsAllyObjectiveUnderAttack = 25,
        IsEnemyObjectiveUnderAttack = 26,
        IsEnemyPlayerInView = 27,
        IsPrimaryAbilityAvailable = 28,
        IsSecondaryAbilityAvailable = 29,
        IsAITargetInLineOfSight = 30,
        IsTargetTypeBoss = 31,
        IsOnLocalSide = 32,
        IsHealthLow = 33,
        IsLocalHealthPotAvailable = 34,
        IsTargetNotAlive = 35,
        AreEnemyPlayersDead = 36,
        IsMendingAtHome = 37,
        IsOutnumbered = 38,
        IsFriendInFight = 39,
        IsAwayFromFriends = 40,
        HasUpperHand = 41,
        IsBackedByFriend = 42,
        IsHealthAboveScore = 43,
        IsEnemyAtHome = 44,
        IsGoingHome = 45,
        IsWantedBuildingNear = 46,
        IsEnemyNearOwner = 47,
    }

    /// <summary>Every action, by the name of its class. The first two have none.</summary>
    public enum ActionType
    {
        Composite = 0,
        Selector = 1,
        ResetTarget = 2,
        GetClosestEnemyInView = 3,
        ResetAITarget = 4,
        NullAction = 5,
        GetSpawnLocation = 6,
        QueueBasicAttack = 7,
        GetLastAttacked = 8,
        GetNextPatrolLocation = 9,
        SetOwnerAsTarget = 10,
        GetOwnerTarget = 11,
        ResetQueuedAbility = 12,
        CancelAutoAttack = 13,
        SetObjectiveTarget = 14,
        SetObjectiveAITarget = 15,
        GetLocalCamp = 16,
        GetEnemyCamp = 17,
        GetAnyCamp = 18,
        GetAIPlayerObjectiveTarget = 19,
        GetAllyObjectiveUnderAttack = 20,
        GetEnemyObjectiveUnderAttack = 21,
        QueuePrimaryAbility = 22,
        QueueSecondaryAbility = 23,
        GetLocalHealthPot = 24,
        SetNextPriorityTarget = 25,
        GetFriendInFight = 26,
        GetFriendToJoin = 27,
        GetWantedBuilding = 28,
    }
}
