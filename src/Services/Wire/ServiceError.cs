namespace Thornmaw.Services;

/// <summary>Why a request was refused. The codes are those that screens look at.</summary>
public sealed record ServiceError(int Code, string Message, string Details = "", int HttpCode = 400, string Status = "BadRequest")
{
    public const int InvalidRequest = 1000;
    public const int AccountNotFound = 1001;
    public const int WrongCredentials = 1003;
    public const int NotSignedIn = 1074;
    public const int NameTaken = 1058;
    public const int CredentialTaken = 1012;
    public const int Unknown = 1039;
    public const int InsufficientFunds = 1059;
    public const int ItemNotFound = 1047;
    public const int WrongPrice = 1048;
    public const int SocialNetworkFailed = 1143;
    public const int AlreadyFriends = 1183;
    public const int TooManyRequests = 1199;
    public const int ScriptFailed = 1210;
    public const int ConnectionLost = 1;

    /// <summary>Client and server would compute different matches.</summary>
    public const int WrongVersion = 2;

    /// <summary>The server's certificate is not the trusted one.</summary>
    public const int UntrustedServer = 3;

    /// <summary>The server's disk is full or fails. Once it is well, the same request can be carried out.</summary>
    public const int NotKept = 4;

    /// <summary>All of it in one text, for logs.</summary>
    public string Report => $"{Status} ({HttpCode}), code {Code}: {Message}{(Details.Length == 0 ? "" : $"\n{Details}")}";

    internal static ServiceError NoConnection(string message, string details = "") => new(ConnectionLost, message, details, HttpCode: 0, "ConnectionLost");

    /// <param name="cause">What the attempt to connect ended with; null when it timed out.</param>
    internal static ServiceError Unreachable(Exception? cause) => cause is System.Security.Authentication.AuthenticationException
        ? new(UntrustedServer, cause.Message, HttpCode: 0, Status: "UntrustedServer")
        : NoConnection("The server can't be reached.", cause?.GetBaseException().Message ?? "It did not answer in time.");
}

/// <summary>Thrown by the server's own code to refuse the request at hand; nothing of it is kept.</summary>
internal sealed class RefusedException(ServiceError error) : Exception(error.Message)
{
    public RefusedException(int code, string message) : this(new ServiceError(code, message)) { }

    public ServiceError Error { get; } = error;
}
