using System.Reflection;
using System.Text.Json;
using System.Text.Json.Nodes;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Simulation.Authoring;

/// <summary>
/// Builds nodes from JSON. A node is an object with its settings and inputs. An input holds the connected node itself
/// or, for short, only the value of that node's first setting; "#name" refers to something that is defined elsewhere.
/// </summary>
internal sealed class GraphText(NodeGraph graph, Func<Node, string, Node> refer)
{
    public static JsonObject Parse(ContentFile file)
    {
        try
        {
            return JsonNode.Parse(file.Text, documentOptions: ContentFormat.Document) as JsonObject
                ?? throw new FormatException("The file must hold one object in braces.");
        }
        catch (JsonException mistake)
        {
            throw new FormatException($"{ContentFault.Of("", mistake)}", mistake);
        }
    }

    /// <summary>One part of the graph; null when the file leaves it out.</summary>
    public static T? Part<T>(JsonObject text, string key) where T : JsonNode => text[key] switch
    {
        null => null,
        T part => part,
        _ => throw new FormatException($"'{key}' must be {(typeof(T) == typeof(JsonArray) ? "a list in brackets" : "an object in braces")}."),
    };

    /// <summary>What the file says about the asset itself, besides its graph.</summary>
    public static T ReadRest<T>(JsonObject text, params ReadOnlySpan<string> graph)
    {
        var rest = text.DeepClone().AsObject();
        foreach (var key in graph)
            rest.Remove(key);
        try
        {
            return rest.Deserialize<T>(ContentFormat.Options)!;
        }
        catch (JsonException mistake)
        {
            throw new FormatException($"{ContentFault.Of("", mistake)}", mistake);
        }
    }

    /// <summary>Applies a node's settings, then connects its inputs: the settings decide which inputs can be connected.</summary>
    public void Fill(Node node, JsonNode? text)
    {
        if (text is not JsonObject keys)
        {
            Set(node, Settings(node).First(), text);
            node.ForceUpdate();
            return;
        }

        if (keys["name"] is { } name)
            node.Name = $"{node.Name} '{name}'";
        var settings = Settings(node).ToDictionary(setting => setting.Name);
        foreach (var (key, value) in keys)
        {
            if (settings.TryGetValue(key, out var setting))
                Set(node, setting, value);
            else if (key != "name" && !node.Ports.ContainsKey(key))
                throw new GraphException(node, $"it has no '{key}'; it has {string.Join(", ", settings.Keys.Concat(node.Ports.Keys))}");
        }

        node.ForceUpdate();
        foreach (var (key, value) in keys)
        {
            if (node.Ports.TryGetValue(key, out var port))
                Connect(port, value);
        }
    }

    private void Connect(NodePort input, JsonNode? text)
    {
        var inline = input.Node.GetType().GetField(input.Name)!.GetCustomAttribute<InputAttribute>()?.Inline
            ?? throw new GraphException(input.Node, $"'{input.Name}' cannot be written here");
        // An input's list has one entry per node, but a list of numbers is a point, which is the value of a single node.
        var entries = text is JsonArray list && !list.All(entry => entry?.GetValueKind() == JsonValueKind.Number) ? [.. list] : new[] { text };
        for (var i = 0; i < entries.Length; i++)
        {
            var place = $"{input.Node.Name}.{input.Name}[{i}]";
            var node = entries[i]?.GetValueKind() == JsonValueKind.String && (string)entries[i]! is ['#', .. var name]
                ? refer(input.Node, name)
                : Create(inline, place, entries[i]);
            var output = node.Ports.Values.FirstOrDefault(input.CanConnect)
                ?? throw new GraphException(input.Node, $"'{input.Name}' is of no use here");
            input.Connect(output);
        }
    }

    private Node Create(Type type, string name, JsonNode? text)
    {
        var node = (Node)Activator.CreateInstance(type)!;
        node.Name = name;
        Fill(graph.Add(node), text);
        return node;
    }

    private static IEnumerable<FieldInfo> Settings(Node node) => node.GetType().GetFields()
        .Where(field => !node.Ports.ContainsKey(field.Name));

    private static void Set(Node node, FieldInfo setting, JsonNode? value)
    {
        if (value == null)
            throw new GraphException(node, $"'{setting.Name}' is empty");
        try
        {
            setting.SetValue(node, value.Deserialize(setting.FieldType, ContentFormat.Options));
        }
        catch (JsonException)
        {
            throw new GraphException(node, $"'{value}' is no {setting.FieldType.Name}");
        }
    }
}
