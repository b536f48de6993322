using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Why a call to the server failed. Handlers branch on the code of <see cref="backendError"/>.</summary>
public sealed class BackendErrorException(string message, ServiceError error) : IOException(message)
{
    public readonly ServiceError backendError = error;

    public BackendErrorException(ServiceError error) : this(error.Message, error) { }
}

/// <summary>Carries the error of a failed call to listeners that are wired in files or added in code.</summary>
public sealed class BackendErrorEvent : EngineEvent<ServiceError>;

/// <summary>Reads the failure with which a call's promise was rejected.</summary>
public static class BackendFailures
{
    /// <summary>One of the codes of <see cref="ServiceError"/>; null for a failure that did not come from the server.</summary>
    public static int? Code(this Exception failure) => (failure as BackendErrorException)?.backendError.Code;

    /// <summary>All that is known of it, for logs.</summary>
    public static string Report(this Exception failure) => (failure as BackendErrorException)?.backendError.Report ?? failure.ToString();

    /// <summary>Tells the player why a change failed. After a lost connection, it may have been made all the same.</summary>
    public static void ShowRefusal(this MessageManager messages, string title, Exception failure)
    {
        if (failure.Code() == ServiceError.ConnectionLost)
            messages.ShowError("Connection lost", "Look again when it is back: the change may have been made all the same.");
        else
            messages.ShowError(title, failure.PlayerMessage());
    }

    /// <summary>The text for a popup: of a script's error only the message, without its name and stack trace.</summary>
    public static string PlayerMessage(this Exception failure) =>
        failure.Code() == ServiceError.ScriptFailed && failure.Message.Split('\n') is [_, var sentence, ..] ? sentence : failure.Message;
}
