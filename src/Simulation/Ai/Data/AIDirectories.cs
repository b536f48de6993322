using static Thornmaw.Simulation.AI.AIDirectories.Serialized;

namespace Thornmaw.Simulation.AI;

/// <summary>Turns a brain's stored records into the tree that characters think with.</summary>
public static partial class AIDirectories
{
    /// <summary>Compiles a selector with everything below it; selectors that actions lead to are looked up by their place.</summary>
    /// <exception cref="InvalidDataException">A record is of no known kind, or selectors lead back to themselves.</exception>
    public static SelectorBase GetSelector(BaseSelector record, List<BaseSelector> allSelectors) =>
        new Compiler(allSelectors).GetSelector(record);

    private sealed class Compiler(List<BaseSelector> allSelectors)
    {
        /// <summary>The selectors that are being compiled, from the root down.</summary>
        private readonly Stack<int> _path = [];

        public SelectorBase GetSelector(BaseSelector record)
        {
            var qualifiers = record.qualifiers.ConvertAll(GetQualifier);
            var defaultQualifier = GetDefaultQualifier(record.defaultQualifier ?? throw Broken("a selector has no default qualifier"));
            return record.type switch
            {
                SelectorType.HighestScoreWins => new HighestScoreWins { qualifiers = qualifiers, defaultQualifier = defaultQualifier },
                SelectorType.FirstScoreWins => new FirstScoreWins { qualifiers = qualifiers, defaultQualifier = defaultQualifier },
                _ => throw Broken($"{record.type} is no kind of selector"),
            };
        }

        private IDefaultQualifier GetDefaultQualifier(BaseDefaultQualifier record) =>
            new DefaultQualifier { score = record.score, action = GetAction(record.actions) };

        private IQualifier GetQualifier(BaseQualifier record)
        {
            var scorers = record.type == QualifierType.FixedScore ? [] : record.scorers.ConvertAll(GetScorer);
            var action = GetAction(record.actions);
            return record.type switch
            {
                QualifierType.FixedScore => new FixedScore { score = record.score, action = action },
                QualifierType.AllAboveThreshold => new AllAboveThreshold(scorers, record.threshold) { action = action },
                QualifierType.AllOrNothing => new AllOrNothing(scorers, record.threshold) { action = action },
                QualifierType.MinimumOrNothing => new MinimumOrNothing(scorers, record.threshold) { action = action },
                QualifierType.SumOfAllChildren => new SumOfAllChildren(scorers) { action = action },
                QualifierType.SumWhileAboveThreshold => new SumWhileAboveThreshold(scorers, record.threshold) { action = action },
                _ => throw Broken($"{record.type} is no kind of qualifier"),
            };
        }

        private IAction? GetAction(List<BaseAction> records) => records.Count switch
        {
            0 => null,
            1 => GetAction(records[0]),
            _ => new CompositeAction(records.ConvertAll(GetAction)),
        };

        private IAction GetAction(BaseAction record) =>
            record.type == ActionType.Selector ? GetSelectorAction(record.connectedSelectorID) : GetActionByType(record.type);

        private SelectorAction GetSelectorAction(int selector)
        {
            if (selector < 0 || selector >= allSelectors.Count)
                throw Broken($"an action leads to selector {selector}, but there are {allSelectors.Count}");
            if (_path.Contains(selector))
                throw Broken($"selector {selector} leads back to itself");
            _path.Push(selector);
            var action = new SelectorAction(GetSelector(allSelectors[selector]));
            _path.Pop();
            return action;
        }

        private InvalidDataException Broken(string fault) =>
            new(_path.Count == 0 ? $"Root selector: {fault}." : $"Selector {_path.Peek()}: {fault}.");

        private IScorer GetScorer(BaseScorer record)
        {
            ScorerBase scorer = record.type switch
            {
                ScorerType.IsEnemyInView => new IsEnemyInView(),
                ScorerType.IsTargetNull => new IsTargetNull(),
                ScorerType.IsTargetNotNull => new IsTargetNotNull(),
                ScorerType.IsAITargetNull => new IsAITargetNull(),
                ScorerType.IsAITargetNotNull => new IsAITargetNotNull(),
                ScorerType.IsNotMoving => new IsNotMoving(),
                ScorerType.IsNearSpawnLocation => new IsNearSpawnLocation(),
                ScorerType.IsTargetInView => new IsTargetInView(),
                ScorerType.IsWithinCampRange => new IsWithinCampRange(),
                ScorerType.IsOutsideCampRange => new IsOutsideCampRange(),
                ScorerType.IsTargetOutsideCampRange => new IsTargetOutsideCampRange(),
                ScorerType.IsBeingAttacked => new IsBeingAttacked(),
                ScorerType.IsNearAITargetLocation => new IsNearAITargetLocation(),
                ScorerType.IsOutsidePetRange => new IsOutsidePetRange(),
                ScorerType.IsOwnerTargetDifferent => new IsOwnerTargetDifferent(),
                ScorerType.IsOwnerTargetNotNull => new IsOwnerTargetNotNull(),
                ScorerType.IsTargetNotOwner => new IsTargetNotOwner(),
                ScorerType.IsTargetOwner => new IsTargetOwner(),
                ScorerType.IsTargetAlive => new IsTargetAlive(),
                ScorerType.IsTargetTypePlayer => new IsTargetTypePlayer(),
                ScorerType.IsBeingAttackedByPlayer => new IsBeingAttackedByPlayer(),
                ScorerType.IsLevelAboveScore => new IsLevelAboveScore(),
                ScorerType.IsAnEnemyPlayerDead => new IsAnEnemyPlayerDead(),
                ScorerType.IsLocalCampAvailable => new IsLocalCampAvailable(),
                ScorerType.IsAllyObjectiveUnderAttack => new IsAllyObjectiveUnderAttack(),
                ScorerType.IsEnemyObjectiveUnderAttack => new IsEnemyObjectiveUnderAttack(),
                ScorerType.IsEnemyPlayerInView => new IsEnemyPlayerInView(),
                ScorerType.IsPrimaryAbilityAvailable => new IsPrimaryAbilityAvailable(),
                ScorerType.IsSecondaryAbilityAvailable => new IsSecondaryAbilityAvailable(),
                ScorerType.IsAITargetInLineOfSight => new IsAITargetInLineOfSight(),
                ScorerType.IsTargetTypeBoss => new IsTargetTypeBoss(),
                ScorerType.IsOnLocalSide => new IsOnLocalSide(),
                ScorerType.IsHealthLow => new IsHealthLow(),
                ScorerType.IsLocalHealthPotAvailable => new IsLocalHealthPotAvailable(),
                ScorerType.IsTargetNotAlive => new IsTargetNotAlive(),
                ScorerType.AreEnemyPlayersDead => new AreEnemyPlayersDead(),
                _ => throw Broken($"{record.type} is no kind of scorer"),
            };
            scorer.score = record.score;
            return scorer;
        }

        private IAction GetActionByType(ActionType type) => type switch
        {
            ActionType.ResetTarget => new ResetTarget(),
            ActionType.GetClosestEnemyInView => new GetClosestEnemyInView(),
            ActionType.ResetAITarget => new ResetAITarget(),
            ActionType.NullAction => new NullAction(),
            ActionType.GetSpawnLocation => new GetSpawnLocation(),
            ActionType.QueueBasicAttack => new QueueBasicAttack(),
            ActionType.GetLastAttacked => new GetLastAttacked(),
            ActionType.GetNextPatrolLocation => new GetNextPatrolLocation(),
            ActionType.SetOwnerAsTarget => new SetOwnerAsTarget(),
            ActionType.GetOwnerTarget => new GetOwnerTarget(),
            ActionType.ResetQueuedAbility => new ResetQueuedAbility(),
            ActionType.CancelAutoAttack => new CancelAutoAttack(),
            ActionType.SetObjectiveTarget => new SetObjectiveTarget(),
            ActionType.SetObjectiveAITarget => new SetObjectiveAITarget(),
            ActionType.GetLocalCamp => new GetLocalCamp(),
            ActionType.GetEnemyCamp => new GetEnemyCamp(),
            ActionType.GetAnyCamp => new GetAnyCamp(),
            ActionType.GetAIPlayerObjectiveTarget => new GetAIPlayerObjectiveTarget(),
            ActionType.GetAllyObjectiveUnderAttack => new GetAllyObjectiveUnderAttack(),
            ActionType.GetEnemyObjectiveUnderAttack => new GetEnemyObjectiveUnderAttack(),
            ActionType.QueuePrimaryAbility => new QueuePrimaryAbility(),
            ActionType.QueueSecondaryAbility => new QueueSecondaryAbility(),
            ActionType.GetLocalHealthPot => new GetLocalHealthPot(),
            ActionType.SetNextPriorityTarget => new SetNextPriorityTarget(),
            _ => throw Broken($"{type} is no kind of action"),
        };
    }
}
