using System.Text.Json.Serialization;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.AI;

public static partial class AIDirectories
{
    /// <summary>The form in which a brain is stored: plain records that the compiler turns into a tree.</summary>
    public static class Serialized
    {
        public class BaseConnector;

        public sealed class BaseSelector : BaseConnector
        {
            /// <summary>The selector's place in the asset's list.</summary>
            public int Index;

            /// <summary>The selector's name for messages, while its graph is at hand. Assets store only the index.</summary>
            [JsonIgnore] public string? Name;

            public SelectorType type;
            public List<BaseQualifier> qualifiers = [];
            public BaseDefaultQualifier? defaultQualifier;
        }

        public sealed class BaseQualifier : BaseConnector
        {
            public QualifierType type;
            public FP score;
            public FP threshold;
            public List<BaseScorer> scorers = [];
            public List<BaseAction> actions = [];
        }

        public sealed class BaseDefaultQualifier : BaseConnector
        {
            public QualifierType type = QualifierType.Default;
            public FP score;
            public List<BaseAction> actions = [];
        }

        public sealed class BaseScorer : BaseConnector
        {
            public ScorerType type;
            public FP score;
        }

        public sealed class BaseAction : BaseConnector
        {
            public ActionType type;

            /// <summary>For <see cref="ActionType.Selector"/>: the index of the selector that makes the choice.</summary>
            public int connectedSelectorID;
        }
    }
}
