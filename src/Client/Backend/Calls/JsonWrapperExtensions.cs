using System.Text.Json;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Turns records into the JSON that the server speaks, and its answers into records.</summary>
public static class JsonWrapperExtensions
{
    public static string BackendObjectToJson(this object value) => Json.Write(value);

    public static T? BackendJsonToObject<T>(this string json) => Json.Read<T>(json);

    public static T? BackendJsonToObject<T>(this ScriptResult? result) => result == null
        ? throw new ArgumentNullException(null, $"Result for responseType <{typeof(T).AssemblyQualifiedName}> is null")
        : result.FunctionResult.BackendJsonValueToObject<T>();

    public static T? BackendJsonValueToObject<T>(this JsonElement? value) => value is { } present ? Json.Read<T>(present.GetRawText()) : default;
}
