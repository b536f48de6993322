using System.Reflection;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Thornmaw.Simulation.Content;

/// <summary>Turns the JSON reader's errors, which name .NET types, into messages that tell authors what belongs there.</summary>
internal static partial class JsonComplaint
{
    public static string InPlainWords(JsonException mistake)
    {
        var complaint = mistake.Message.Split([" Path: ", " LineNumber: "], StringSplitOptions.None)[0];
        if (UnknownField().Match(complaint) is { Success: true } unknown && Find(unknown.Groups[1].Value) is { } owner)
            return $"There is no such field; there are {string.Join(", ", FieldsOf(owner))}.";
        return WrongValue().Match(complaint) is { Success: true } wrong ? $"{Expected(wrong.Groups[1].Value)} belongs here." : complaint;
    }

    private static string Expected(string type) => type switch
    {
        _ when type.Contains("UInt") => "A whole number from 0",
        _ when type.Contains("System.Int") => "A whole number",
        _ when type.Contains("System.Single") || type.Contains("System.Double") => "A number",
        _ when type.Contains("System.Boolean") => "true or false",
        _ when type.Contains("System.DateTime") => "A date like 2026-12-31",
        "System.String" => "A text in quotes",
        _ when type.EndsWith("[]", StringComparison.Ordinal) || type.Contains(".List`1") => "A list in square brackets",
        _ when Find(type) is { IsEnum: true } choice => $"One of {string.Join(", ", Enum.GetNames(choice))}",
        _ => "An object in braces",
    };

    private static IEnumerable<string> FieldsOf(Type type) => type.GetMembers(BindingFlags.Public | BindingFlags.Instance)
        .Where(static member => member is FieldInfo or PropertyInfo { CanWrite: true }).Select(static member => member.Name);

    private static Type? Find(string type) =>
        AppDomain.CurrentDomain.GetAssemblies().Select(assembly => assembly.GetType(type)).FirstOrDefault(static found => found is not null);

    [GeneratedRegex("^The JSON property '.*' could not be mapped to any .NET member contained in type '(.*)'")]
    private static partial Regex UnknownField();

    [GeneratedRegex("^The JSON value could not be converted to (.*)\\.$")]
    private static partial Regex WrongValue();
}
