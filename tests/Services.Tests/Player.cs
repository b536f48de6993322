using System.Text.Json;
using Xunit;

namespace Thornmaw.Services.Tests;

/// <summary>A client of a <see cref="DrivenServer"/> whose calls return when they are answered.</summary>
internal sealed class Player(DrivenServer server, ServiceClient client)
{
    public ServiceClient Client => client;
    public RelayClient Relay => client.Relay;
    public string Id => client.Accounts.BackendId;
    public bool HasQuit { get; private set; }

    public int Gold => Inventory.VirtualCurrency["GO"];
    public InventoryResult Inventory => Call<InventoryResult>("GetUserInventory");

    public InfoResultPayload Info => InfoOf(null);

    /// <summary>What the player may read of an account; null for the player's own.</summary>
    public InfoResultPayload InfoOf(string? id) => Call<InfoResultPayload>("GetCombinedInfo", new CombinedInfoRequest
    {
        BackendId = id,
        InfoRequestParameters = new()
        {
            GetUserAccountInfo = true,
            GetPlayerProfile = true,
            GetPlayerStatistics = true,
            GetUserData = true,
            GetUserInventory = true,
            GetUserVirtualCurrency = true,
        },
    });

    public int Statistic(string name) => Info.PlayerStatistics!.Single(statistic => statistic.StatisticName == name).Value;

    public string? Data(string key) => Info.UserData!.GetValueOrDefault(key)?.Value;

    public DatabaseReference Node(string path) => client.Database.Root.Child(path);

    public ServiceError? SignIn(SignInRequest request) => Await((done, failed) => client.Accounts.SignIn(request, _ => done(), failed));

    public T Call<T>(string name, object? request = null) where T : class
    {
        T? answer = null;
        Assert.Null(Await((done, failed) => client.Accounts.Call<T>(name, request, result =>
        {
            answer = result;
            done();
        }, failed)));
        return answer!;
    }

    /// <summary>The refusal; null when the request was carried out.</summary>
    public ServiceError? Try(string name, object? request) => Await((done, failed) => client.Accounts.Call<object>(name, request, _ => done(), failed));

    public ServiceError? Try(IMessage request) => Await((done, failed) => client.Request(request, done, failed));

    public ServiceError? TryWrite(string path, object? value) => Try(new WriteNode(path, value));

    public ScriptResult TryRun(string script, object? parameter = null) =>
        Call<ScriptResult>("ExecuteCloudScript", new ScriptRequest { FunctionName = script, FunctionParameter = parameter });

    public JsonElement Run(string script, object? parameter = null)
    {
        var result = TryRun(script, parameter);
        Assert.Null(result.Error?.Message);
        return result.FunctionResult ?? default;
    }

    public DataSnapshot Read(string path)
    {
        DataSnapshot? snapshot = null;
        Node(path).GetValue(read => snapshot = read, error => Assert.Fail(error.Report));
        server.Until(() => snapshot is not null);
        return snapshot!;
    }

    public Player Enter(string room, PropertyTable? properties = null)
    {
        Relay.SetPlayerProperties(properties ?? []);
        Relay.JoinOrCreateRoom(room, new RoomOptions { MaxPlayers = 7, PlayerTtl = 120_000 });
        server.Until(() => Relay.InRoom);
        return this;
    }

    /// <summary>Has matchmaking send the player to this side, for which it would need more players.</summary>
    public void PlayFor(RelayTeam team)
    {
        foreach (var visitor in server.Core!.Visitors.Where(visitor => visitor.AccountId == Id))
            if (server.Core.Relay.RoomOf(visitor) is { Matched: { } teams } room)
                room.Matched = new Dictionary<string, RelayTeam>(teams) { [Id] = team };
    }

    public void Leave()
    {
        Relay.LeaveRoom();
        server.Until(() => !Relay.InRoom);
    }

    public void Quit()
    {
        HasQuit = true;
        client.Disconnect();
        server.Step();
    }

    private ServiceError? Await(Action<Action, Action<ServiceError>> request)
    {
        var isDone = false;
        ServiceError? refusal = null;
        request(() => isDone = true, error => refusal = error);
        server.Until(() => isDone || refusal is not null);
        return refusal;
    }
}
