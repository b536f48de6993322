namespace Thornmaw.Services;

/// <summary>
/// Signs in and sends requests about accounts. Each call ends in exactly one of its two handlers, in a later frame. Without
/// a line to the server, it tries to connect at once, and fails with the reason if it can't.
/// </summary>
public sealed class AccountClient
{
    private readonly ServiceClient _client;

    internal AccountClient(ServiceClient client) => _client = client;

    /// <summary>False while the line is cut; the client signs in again by itself.</summary>
    public bool IsSignedIn { get; internal set; }

    public string BackendId { get; private set; } = "";
    public EntityKey Entity { get; private set; } = new();

    /// <summary>The ticket with which the client resumes its session after a lost connection.</summary>
    internal string? SessionTicket { get; set; }

    public void SignIn(SignInRequest request, Action<SignInResult> answered, Action<ServiceError> failed) =>
        Call<SignInResult>("SignIn", request, result =>
        {
            var (isSame, wasSignedIn) = (BackendId == result!.BackendId, IsSignedIn);
            (IsSignedIn, BackendId, Entity, SessionTicket) = (true, result.BackendId, result.Entity, result.SessionTicket);
            // The server has dropped the database listeners and the room that this line had for the other account.
            if (wasSignedIn && !isSame)
            {
                _client.Database.LineEnded();
                _client.Relay.AccountChanged();
            }
            if (isSame)
                _client.AskAgain();
            else
                _client.GiveUpLost();
            _client.Database.Renew();
            answered(result);
        }, failed);

    /// <summary>
    /// Sends any other request: "GetCombinedInfo", "PurchaseItem", "ExecuteCloudScript" and so on, each with its own record.
    /// The result is null when the server's answer is empty.
    /// </summary>
    public void Call<TResult>(string name, object? request, Action<TResult?> answered, Action<ServiceError> failed) where TResult : class
    {
        _client.ConnectNow();
        _client.Request(name, request is null ? null : Json.Write(request), answer => answered(Read<TResult>(answer)), failed);
    }

    /// <summary>
    /// For requests that pay or cost something. If the line is cut before the answer, the client asks again on the next one, and the
    /// server, which carries such a request out once, says what came of it. A failure means that nothing has changed for the account
    /// that plays now.
    /// </summary>
    public void CallOnce<TResult>(string name, object? request, Action<TResult?> answered, Action<ServiceError> failed) where TResult : class
    {
        _client.ConnectNow();
        var once = new OnceRequest(Guid.NewGuid().ToString("N"), name, request is null ? null : Json.Write(request));
        _client.Request(nameof(OnceRequest), Records.ToValue(once), answer => answered(Read<TResult>(answer)), failed, outlivesLine: true);
    }

    /// <summary>Runs a script. A script that fails is an answer too: its result carries the error.</summary>
    public void RunScript(string function, object? parameter, Action<ScriptResult> answered, Action<ServiceError> failed) =>
        Call<ScriptResult>("ExecuteCloudScript", new ScriptRequest { FunctionName = function, FunctionParameter = parameter, GenerateLogEvent = true },
            result => answered(result!), failed);

    private static TResult? Read<TResult>(object? answer) where TResult : class => answer is string json ? Json.Read<TResult>(json) : null;
}
