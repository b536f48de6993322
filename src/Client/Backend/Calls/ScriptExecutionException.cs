using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>The failure of a server script, with the script's own message and stack trace.</summary>
public sealed class ScriptExecutionException(string error, string message, string stackTrace) : Exception(message)
{
    public string Error { get; } = error;

    public override string StackTrace { get; } = stackTrace;
}

/// <summary>Turns the error of a server script into the forms that callers handle.</summary>
public static class ScriptExecutionErrorExtensions
{
    public static ScriptExecutionException ToException(this ScriptError error) => new(error.Error, error.Message, error.StackTrace);

    public static string GenerateErrorMessage(this ScriptError error, IEnumerable<ScriptLog>? logs) =>
        $"{error.Error}\n{error.Message}\n{error.StackTrace}\n" + string.Join('\n', (logs ?? []).Select(static log => $"{log.Message}\n{log.Data}"));

    public static ServiceError ToBackendError(this ScriptError error, IEnumerable<ScriptLog>? logs) =>
        new(ServiceError.ScriptFailed, error.GenerateErrorMessage(logs), HttpCode: 0, Status: "");
}
