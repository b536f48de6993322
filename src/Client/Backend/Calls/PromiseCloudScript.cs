using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>
/// Calls the server, and returns a promise for each answer. The result is announced by its event before the promise resolves,
/// so account, title and game data are up to date when the caller continues.
/// </summary>
public static partial class PromiseCloudScript
{
    static PromiseCloudScript() => GameLoop.WasReset += static () =>
    {
        (OnFriendListUpdated, OnInventoryUpdated, OnGetUserData, OnGetTitleData) = (new(), new(), new(), new());
        (OnGetCatalog, OnLocalPlayerInfoPayloadUpdated, OnLocalPlayerNameChange, OnPurchaseItem) = (new(), new(), new(), new());
    };

    public static BrakkaAction<IReadOnlyList<FriendInfo>> OnFriendListUpdated { get; private set; } = new();

    /// <summary>The items, and whether they are the whole inventory.</summary>
    public static BrakkaAction<IReadOnlyList<ItemInstance>?, bool> OnInventoryUpdated { get; private set; } = new();

    /// <summary>Whose data it is (null for the local player's), and the data.</summary>
    public static BrakkaAction<string?, Dictionary<string, UserDataRecord>?> OnGetUserData { get; private set; } = new();

    public static BrakkaAction<TitleDataResult> OnGetTitleData { get; private set; } = new();

    /// <summary>The catalogue's name and its items.</summary>
    public static BrakkaAction<string, CatalogResult> OnGetCatalog { get; private set; } = new();

    /// <summary>What was asked for (null when that is unknown), and what came.</summary>
    public static BrakkaAction<InfoRequestParameters?, InfoResultPayload> OnLocalPlayerInfoPayloadUpdated { get; private set; } = new();

    public static BrakkaAction<DisplayNameResult> OnLocalPlayerNameChange { get; private set; } = new();

    /// <summary>Sends a request by the name that the server knows it by. A refusal rejects with a <see cref="BackendErrorException"/>.</summary>
    /// <param name="once">
    /// For requests that pay or cost something: the server carries them out once, even if the client asks again after a lost
    /// connection. A failure means that nothing has changed for the account that plays now.
    /// </param>
    public static Promise<T> Call<T>(string name, object? request = null, bool once = false) where T : class, new()
    {
        var promise = new Promise<T>(name);
        try
        {
            var accounts = ServerConnection.Require().Client.Accounts;
            if (once)
                accounts.CallOnce<T>(name, request, Resolve, Reject);
            else
                accounts.Call<T>(name, request, Resolve, Reject);
        }
        catch (Exception fault) when (promise.IsPending)
        {
            promise.Reject(fault);
        }
        return promise;

        void Resolve(T? result) => promise.Resolve(result ?? new T());

        void Reject(ServiceError error) => promise.Reject(new BackendErrorException(error));
    }

    /// <summary>Sends a request whose answer holds nothing.</summary>
    public static Promise Call(string name, object? request = null) => Call<object>(name, request).Demphen();

    /// <summary>Runs a server script. One that fails rejects with the code <see cref="ServiceError.ScriptFailed"/>.</summary>
    /// <inheritdoc cref="Call{T}"/>
    public static Promise RunScript(string function, object? parameter = null, bool logEvent = true, bool once = false)
    {
        var promise = new Promise(function);
        Execute(function, parameter, logEvent, once).Then(result => TryResolve(promise, result)).Done(rejected: promise.Reject);
        return promise;
    }

    /// <summary>Runs a server script and reads what it returns; null when it returns nothing.</summary>
    /// <inheritdoc cref="Call{T}"/>
    public static Promise<T?> RunScript<T>(string function, object? parameter = null, bool logEvent = true, bool once = false) where T : class
    {
        var promise = new Promise<T?>(function);
        Execute(function, parameter, logEvent, once).Then(result => TryResolve(promise, result)).Done(rejected: promise.Reject);
        return promise;
    }

    /// <summary>Resolves a script's promise if the script succeeded, and rejects it if the script failed.</summary>
    public static void TryResolve(Promise promise, ScriptResult result)
    {
        if (FailureOf(result) is { } failure)
            promise.Reject(failure);
        else
            promise.Resolve();
    }

    /// <inheritdoc cref="TryResolve"/>
    public static void TryResolve<T>(Promise<T?> promise, ScriptResult result) where T : class
    {
        if (FailureOf(result) is { } failure)
            promise.Reject(failure);
        else
            promise.Resolve(result.BackendJsonToObject<T>());
    }

    private static BackendErrorException? FailureOf(ScriptResult result) =>
        result.Error is { } error ? new(error.ToBackendError(result.Logs)) : null;

    private static Promise<ScriptResult> Execute(string function, object? parameter, bool logEvent, bool once) => Call<ScriptResult>("ExecuteCloudScript",
        new ScriptRequest { FunctionName = function, FunctionParameter = parameter, GenerateLogEvent = logEvent ? true : null }, once);

    /// <summary>Hands the result to <paramref name="announce"/> first, and to the caller afterwards.</summary>
    private static Promise<T> Announced<T>(this Promise<T> call, Action<T> announce) => call.Then(result =>
    {
        announce(result);
        return result;
    });
}
