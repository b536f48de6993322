using System.Reflection;
using Thornmaw.Engine;
using ZindleTools.API;
using ZindleTools.Utilities;

namespace ZindleTools.Events;

/// <summary>Turns a listener as people write it in scene files into the record that an event keeps.</summary>
internal static class WiredCallReader
{
    /// <exception cref="FormatException">The method returns a value, or an argument is of a type that no listener can hold.</exception>
    public static SerializedZindleCaller Read(WiredCall call, MethodInfo method)
    {
        if (method.ReturnType != typeof(void))
            throw new FormatException($"{method.Name} of {call.Target} returns a {method.ReturnType.Name}; this event calls only methods that return nothing");
        var record = new SerializedZindleCaller();
        record.BindContract(call.Target, method.Name);
        record.InitalizeArgumentList(method);
        for (var i = 0; i < call.Arguments.Count; i++)
        {
            var argument = call.Arguments[i];
            var type = method.GetCachedParameters()[i].ParameterType;
            if (argument.FromEvent >= 0)
                record.SetDynamicArgument(i, argument.FromEvent);
            else if (ZindleArgumentCache.GetKindFor(type) == ZindleArgumentType.Dynamic)
                throw new FormatException($"{method.Name} of {call.Target} takes a {type.Name}, which only the event itself can bring");
            else
                record.SetStaticArgument(i, argument.Object ?? ReadText(type, argument.Text));
        }
        return record;
    }

    private static object? ReadText(Type type, string text) => ValueText.Knows(type) ? ValueText.Read(type, text) : null;
}
