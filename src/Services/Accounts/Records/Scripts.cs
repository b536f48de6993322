using System.Text.Json;

namespace Thornmaw.Services;

public sealed class ScriptRequest
{
    public string FunctionName { get; set; } = "";
    public object? FunctionParameter { get; set; }

    /// <summary>Also writes the call into the player's event log.</summary>
    public bool? GenerateLogEvent { get; set; }
}

public sealed class ScriptResult
{
    public JsonElement? FunctionResult { get; set; }
    public ScriptError? Error { get; set; }
    public List<ScriptLog> Logs { get; set; } = [];
}

public sealed class ScriptError
{
    public string Error { get; set; } = "";
    public string Message { get; set; } = "";
    public string StackTrace { get; set; } = "";
}

public sealed class ScriptLog
{
    public string Level { get; set; } = "Info";
    public string Message { get; set; } = "";
    public object? Data { get; set; }
}
