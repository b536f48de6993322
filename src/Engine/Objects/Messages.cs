using System.Reflection;

namespace Thornmaw.Engine;

/// <summary>
/// Calls methods by name, for callers that know no class: events in animation clips and other data. All behaviours of an
/// object that have the method are called, private methods too.
/// </summary>
public static class Messages
{
    private static readonly Dictionary<(Type, string), Method?> Known = [];

    /// <summary>Calls this object's behaviours. With <paramref name="required"/>, a message that nobody hears is logged.</summary>
    public static void SendMessage(this SceneObject target, string method, object? argument = null, bool required = true) =>
        Report(target, method, required, Deliver(target, method, argument));

    /// <summary>Calls this object's behaviours and those of every object above it.</summary>
    public static void SendMessageUpwards(this SceneObject target, string method, object? argument = null, bool required = true)
    {
        var heard = false;
        for (var node = target.Transform; node is not null; node = node.Parent)
            heard |= Deliver(node.SceneObject, method, argument);
        Report(target, method, required, heard);
    }

    /// <summary>Calls this object's behaviours and those of every active object below it.</summary>
    public static void BroadcastMessage(this SceneObject target, string method, object? argument = null, bool required = true)
    {
        var heard = false;
        foreach (var transform in target.GetComponentsInChildren<Transform>())
            heard |= Deliver(transform.SceneObject, method, argument);
        Report(target, method, required, heard);
    }

    /// <summary>Whether any behaviour of the program has the method.</summary>
    internal static bool CanBeHeard(string method) => ClassNames.All(typeof(Behaviour)).Any(type => Find(type, method) is not null);

    private static bool Deliver(SceneObject target, string method, object? argument)
    {
        if (!target.ActiveInHierarchy)
            return false;
        var heard = false;
        for (var i = 0; i < target.Components.Count; i++)
        {
            if (target.Components[i] is not Behaviour behaviour || Find(behaviour.GetType(), method) is not { } found)
                continue;
            heard = true;
            try
            {
                if (found.TakesArgument)
                    found.Invoker.Invoke(behaviour, argument);
                else
                    found.Invoker.Invoke(behaviour);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, behaviour);
            }
        }
        return heard;
    }

    private static void Report(SceneObject target, string method, bool required, bool heard)
    {
        if (required && !heard)
            Log.Error($"Nothing on '{target.Name}' has a method '{method}' to call.", target);
    }

    private static Method? Find(Type type, string name) =>
        Known.TryGetValue((type, name), out var known) ? known : Known[(type, name)] = Search(type, name);

    private static Method? Search(Type type, string name)
    {
        Method? method = null;
        for (var level = type; level is not null && method is null; level = level.BaseType)
        {
            var found = level.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
                .Where(candidate => candidate.Name == name && candidate.GetParameters().Length < 2)
                .MinBy(candidate => candidate.GetParameters().Length);
            if (found is not null)
                method = new(MethodInvoker.Create(found), found.GetParameters().Length == 1);
        }
        return method;
    }

    private sealed record Method(MethodInvoker Invoker, bool TakesArgument);
}
