using Thornmaw.Simulation.Content;
using static Thornmaw.Simulation.AI.AIDirectories.Serialized;

namespace Thornmaw.Simulation.AI;

/// <summary>
/// Turns a brain's stored records into the tree that characters think with. Records that make no sense are refused with an
/// <see cref="InvalidDataException"/>, which names the selectors that lead to them.
/// </summary>
public static partial class AIDirectories
{
    /// <summary>Marks a selector that is being compiled, to find those that lead back to themselves.</summary>
    private const int Open = -1;

    /// <summary>Compiles a selector with everything below it. Actions refer to other selectors by their index.</summary>
    public static SelectorBase GetSelector(BaseSelector record, List<BaseSelector> allSelectors)
    {
        var qualifiers = record.qualifiers.ConvertAll(qualifier => GetQualifier(qualifier, allSelectors));
        var defaultQualifier = GetDefaultQualifier(
            record.defaultQualifier ?? throw new InvalidDataException("A selector has no default qualifier."), allSelectors);
        return record.type switch
        {
            SelectorType.HighestScoreWins => new HighestScoreWins { qualifiers = qualifiers, defaultQualifier = defaultQualifier },
            SelectorType.FirstScoreWins => new FirstScoreWins { qualifiers = qualifiers, defaultQualifier = defaultQualifier },
            _ => throw new InvalidDataException($"{record.type} is no kind of selector."),
        };
    }

    public static IDefaultQualifier GetDefaultQualifier(BaseDefaultQualifier record, List<BaseSelector> allSelectors) =>
        new DefaultQualifier { score = record.score, action = GetAction(record.actions, allSelectors) };

    public static IQualifier GetQualifier(BaseQualifier record, List<BaseSelector> allSelectors)
    {
        var scorers = record.type == QualifierType.FixedScore ? [] : record.scorers.ConvertAll(GetScorer);
        var action = GetAction(record.actions, allSelectors);
        return record.type switch
        {
            QualifierType.FixedScore => new FixedScore { score = record.score, action = action },
            QualifierType.AllAboveThreshold => new AllAboveThreshold(scorers, record.threshold) { action = action },
            QualifierType.AllOrNothing => new AllOrNothing(scorers, record.threshold) { action = action },
            QualifierType.MinimumOrNothing => new MinimumOrNothing(scorers, record.threshold) { action = action },
            QualifierType.SumOfAllChildren => new SumOfAllChildren(scorers) { action = action },
            QualifierType.SumWhileAboveThreshold => new SumWhileAboveThreshold(scorers, record.threshold) { action = action },
            _ => throw new InvalidDataException($"{record.type} is no kind of qualifier."),
        };
    }

    /// <summary>Everything that an option does, as one action; null when it does nothing.</summary>
    public static IAction? GetAction(List<BaseAction> actions, List<BaseSelector> allSelectors)
    {
        return actions.Count switch
        {
            0 => null,
            1 => Get(actions[0]),
            _ => new CompositeAction(actions.ConvertAll(
                record => Get(record) ?? throw new InvalidDataException($"{record.type} cannot stand among other actions."))),
        };

        IAction? Get(BaseAction record) => record.type == ActionType.Selector ? GetSelectorAction(record, allSelectors) : GetActionByType(record.type);
    }

    public static IAction GetSelectorAction(BaseAction record, List<BaseSelector> allSelectors)
    {
        var id = record.connectedSelectorID;
        if (id < 0 || id >= allSelectors.Count)
            throw new InvalidDataException($"An action leads to selector {id}, but there are {allSelectors.Count}.");
        var selector = allSelectors[id];
        var name = selector.Name is null ? $"Selector {id}" : $"'{selector.Name}'";
        if (selector.Index == Open)
            throw new InvalidDataException($"{name} leads back to itself.");
        List<BaseSelector> others = [.. allSelectors];
        others[id] = new() { Index = Open, Name = selector.Name };
        try
        {
            return new SelectorAction(GetSelector(selector, others));
        }
        catch (InvalidDataException mistake)
        {
            throw new InvalidDataException($"{name}: {mistake.Message}", mistake);
        }
    }

    public static IScorer GetScorer(BaseScorer record)
    {
        var scorer = NamedParts<ScorerBase>.Make(record.type);
        scorer.score = record.score;
        return scorer;
    }

    /// <summary>Null for the two types that have no class of the same name.</summary>
    public static IAction? GetActionByType(ActionType type) =>
        type is ActionType.Composite or ActionType.Selector ? null : NamedParts<IAction>.Make(type);
}
