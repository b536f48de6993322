using System.Reflection;
using System.Xml.Linq;

namespace Thornmaw.Engine;

/// <summary>
/// Reads <c>&lt;Wire Event="OnClick" Target="#Panel" Method="Show" /&gt;</c>. Without arguments the method takes the event's own
/// values, or none. <c>Argument="5"</c> hands over something fixed; several stand as child elements, each
/// <c>&lt;Argument Value="5" /&gt;</c> or, for a value of the event, <c>&lt;Argument FromEvent="0" /&gt;</c>.
/// </summary>
internal static class WireReader
{
    private static readonly string[] Attributes = ["Event", "Target", "Method", "Argument"];

    public static void Read(object owner, XElement element, MemberReader reader, SceneObject? origin)
    {
        foreach (var attribute in element.Attributes())
            if (!Attributes.Contains(attribute.Name.LocalName))
                throw new FormatException($"a wire has no '{attribute.Name}'; it has {string.Join(", ", Attributes)}");
        var wired = FindEvent(owner, Needed(element, "Event"));
        var target = reader.Refer(typeof(EngineObject), Needed(element, "Target"), origin)
            ?? throw new FormatException("the target is missing");
        var arguments = ReadArguments(element);
        var method = Needed(element, "Method");
        string? problem = null;
        // A reference to an object stands for whichever of its components has the method.
        foreach (var receiver in target is SceneObject found ? found.Components.Append<EngineObject>(found) : [target])
        {
            // Methods with more parameters come first: Show(bool) goes before Show() if the event has a value to hand on.
            foreach (var candidate in WiredMethod.Named(receiver.GetType(), method).OrderByDescending(named => named.GetParameters().Length))
            {
                try
                {
                    foreach (var call in Calls(receiver, candidate, arguments, wired.ParameterTypes, reader, origin))
                    {
                        wired.AddWiredCall(call, candidate);
                        return;
                    }
                    problem ??= $"{receiver.GetType().Name}.{method} takes other arguments: ({WiredMethod.Parameters(candidate)})";
                }
                catch (FormatException exception)
                {
                    problem = $"{receiver.GetType().Name}.{method}: {exception.Message}";
                }
            }
        }
        throw new FormatException(problem ?? $"'{target.Name}' has no public method '{method}'");
    }

    private static string Needed(XElement element, string name) =>
        element.Attribute(name)?.Value ?? throw new FormatException($"{name} is missing");

    private static IWiredEvent FindEvent(object owner, string name)
    {
        var type = StoredType.Of(owner.GetType());
        if (type.Find(name) is { } member && typeof(IWiredEvent).IsAssignableFrom(member.Form.Type))
        {
            if (member.Get(owner) is IWiredEvent present)
                return present;
            var created = (IWiredEvent)Activator.CreateInstance(member.Form.Type, nonPublic: true)!;
            member.Set(owner, created);
            return created;
        }
        var events = type.Members.Where(member => typeof(IWiredEvent).IsAssignableFrom(member.Form.Type)).Select(member => member.Name).ToArray();
        throw new FormatException($"{type.Type.Name} has no event '{name}'"
            + (events.Length == 0 ? "" : $"; it has {string.Join(", ", events)}"));
    }

    private static List<(string? Value, int FromEvent)>? ReadArguments(XElement element)
    {
        if (element.Attribute("Argument") is { } single)
            return [(single.Value, -1)];
        if (!element.HasElements)
            return null;
        return [.. element.Elements("Argument").Select(argument => argument.Attribute("FromEvent") is { } position
            ? (null, (int)ValueText.Read(typeof(int), position.Value)!)
            : (argument.Attribute("Value")?.Value ?? argument.Value, -1))];
    }

    // Yields one call, or none if the method doesn't fit the arguments or the event's values.
    private static IEnumerable<WiredCall> Calls(
        EngineObject receiver, MethodInfo method, List<(string? Value, int FromEvent)>? arguments,
        IReadOnlyList<Type> eventTypes, MemberReader reader, SceneObject? origin)
    {
        var parameters = method.GetParameters();
        arguments ??= [.. parameters.Select((_, i) => ((string?)null, i))];
        if (arguments.Count != parameters.Length)
            yield break;
        var call = new WiredCall { Target = receiver, Method = method.Name };
        for (var i = 0; i < parameters.Length; i++)
        {
            var (value, position) = arguments[i];
            var type = parameters[i].ParameterType;
            if (position >= 0)
            {
                if (position >= eventTypes.Count || !type.IsAssignableFrom(eventTypes[position]))
                    yield break;
                call.Arguments.Add(new() { FromEvent = position });
            }
            else if (typeof(EngineObject).IsAssignableFrom(type))
            {
                call.Arguments.Add(new() { Object = reader.Refer(type, value!, origin) });
            }
            else
            {
                ValueText.Read(type, value!);
                call.Arguments.Add(new() { Text = value! });
            }
        }
        yield return call;
    }
}
