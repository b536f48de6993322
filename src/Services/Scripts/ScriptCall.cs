using System.Text.Json;

namespace Thornmaw.Services;

/// <summary>One run of a script: who called it, with what, and what it notes down.</summary>
internal sealed class ScriptCall(Visitor visitor, Account self, JsonElement? parameter)
{
    public Visitor Visitor => visitor;

    /// <summary>The caller's account. It is saved if the script succeeds.</summary>
    public Account Self { get; } = self;

    public List<ScriptLog> Logs { get; } = [];

    public void Log(string message, object? data = null) => Logs.Add(new() { Message = message, Data = data });

    public T Parameter<T>() where T : class, new() =>
        parameter is { ValueKind: JsonValueKind.Object } value ? Json.ReadRequest<T>(value.GetRawText()) : new T();
}

/// <summary>A script's own refusal; the caller reads the message.</summary>
internal sealed class ScriptException(string message) : Exception(message);
