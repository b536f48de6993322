using System.Reflection;
using ZindleTools.Utilities;

namespace ZindleTools.Events;

/// <summary>Finds the method that a stored listener means, among all that share its name.</summary>
internal static class ListenerMethods
{
    public static MethodInfo? Find(SerializedZindleCaller record, IReadOnlyList<Type> eventTypes)
    {
        var arguments = record.Arguments ?? [];
        var types = new Type[arguments.Count];
        for (var i = 0; i < types.Length; i++)
        {
            if (arguments[i].Dynamic)
            {
                if (eventTypes.Count == 0)
                    return null;
                var source = i < record.DynamicMap?.Count ? record.DynamicMap[i] : i;
                types[i] = eventTypes[source >= 0 && source < eventTypes.Count ? source : 0];
            }
            else if (arguments[i].GetArgumentType() is { } type)
                types[i] = type;
            else
                return null;
        }
        return FindBest(record.Target?.GetType(), record.MethodName, types);
    }

    /// <summary>
    /// An exact match in the lowest class wins, then the method there whose parameters are the least general ones, then the
    /// class above has its turn.
    /// </summary>
    public static MethodInfo? FindBest(Type? type, string name, IReadOnlyList<Type> types)
    {
        for (; type is not null && type != typeof(object); type = type.BaseType)
        {
            CachedMethod? best = null;
            var bestDepth = int.MaxValue;
            foreach (var candidate in type.GetCachedMethodsForType())
            {
                if (candidate.method.Name != name || candidate.method.IsStatic)
                    continue;
                if (DepthOf(candidate.ParameterTypes, types) is not { } depth)
                    continue;
                if (types.SequenceEqual(candidate.ParameterTypes))
                    return candidate.method;
                if (depth >= bestDepth)
                    continue;
                (best, bestDepth) = (candidate, depth);
            }
            if (best is not null)
                return best.method;
        }
        return null;
    }

    // How far the most general parameter lies above its argument; nothing when an argument doesn't fit.
    private static int? DepthOf(Type[] parameters, IReadOnlyList<Type> arguments)
    {
        if (parameters.Length != arguments.Count)
            return null;
        var depth = 0;
        for (var i = 0; i < parameters.Length; i++)
        {
            if (!arguments[i].Is(parameters[i]))
                return null;
            depth = Math.Max(depth, arguments[i].GetAbstractionDepth(parameters[i]));
        }
        return depth;
    }
}
