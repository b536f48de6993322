using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>
/// Makes a promise of every call to the server. A fresh result is announced by its event before the promise resolves, so
/// account, title and game data are up to date when the caller goes on, whoever asked.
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
    public static Promise<T> Call<T>(string name, object? request = null) where T : class, new()
    {
        var promise = new Promise<T>(name);
        try
        {
            ServerConnection.Require().Client.Accounts.Call<T>(name, request,
                result => promise.Resolve(result ?? new T()),
                error => promise.Reject(new BackendErrorException(error)));
        }
        catch (Exception fault) when (promise.IsPending)
        {
            promise.Reject(fault);
        }
        return promise;
    }

    /// <summary>Sends a request whose answer holds nothing.</summary>
    public static Promise Call(string name, object? request = null) => Call<object>(name, request).Demphen();

    /// <summary>Runs a server script. One that fails rejects with the code <see cref="ServiceError.ScriptFailed"/>.</summary>
    public static Promise RunScript(string function, object? parameter = null, bool logEvent = true) => Execute(function, parameter, logEvent).Demphen();

    /// <summary>Runs a server script and reads what it returns; null when it returns nothing.</summary>
    public static Promise<T?> RunScript<T>(string function, object? parameter = null, bool logEvent = true) where T : class =>
        Execute(function, parameter, logEvent).Then(static result => result.FunctionResult is { } value ? Json.Read<T>(value.GetRawText()) : null);

    private static Promise<ScriptResult> Execute(string function, object? parameter, bool logEvent) =>
        Call<ScriptResult>("ExecuteCloudScript", new ScriptRequest
        {
            FunctionName = function,
            FunctionParameter = parameter,
            GenerateLogEvent = logEvent ? true : null,
        }).Then(static result => result.Error is { } error ? throw new BackendErrorException(error.ToBackendError(result.Logs)) : result);

    /// <summary>Hands the result to <paramref name="announce"/> first, and to the caller afterwards.</summary>
    private static Promise<T> Announced<T>(this Promise<T> call, Action<T> announce) => call.Then(result =>
    {
        announce(result);
        return result;
    });
}
