using System.Reflection;

namespace Thornmaw.Engine;

/// <summary>Which frame hooks a class overrides, found once for each class.</summary>
internal sealed record FrameHooks(bool FirstFrame, bool Frame, bool LateFrame)
{
    private static readonly Dictionary<Type, FrameHooks> Known = [];

    public static FrameHooks Of(Type type)
    {
        if (Known.TryGetValue(type, out var hooks))
            return hooks;
        return Known[type] = new(Overrides("OnFirstFrame"), Overrides("OnFrame"), Overrides("OnLateFrame"));

        bool Overrides(string hook) =>
            type.GetMethod(hook, BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public, [])!
                .DeclaringType != typeof(Behaviour);
    }
}
