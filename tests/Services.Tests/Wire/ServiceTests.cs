using System.Diagnostics;
using Xunit;

namespace Thornmaw.Services.Tests;

/// <summary>What clients rely on, whichever way they reach the server.</summary>
public abstract class ServiceTests : IAsyncLifetime
{
    private readonly List<ServiceClient> _clients = [];

    protected abstract ValueTask Start();
    protected abstract ValueTask Stop();
    protected abstract ServerRoute Route { get; }

    public ValueTask InitializeAsync() => Start();

    public async ValueTask DisposeAsync()
    {
        foreach (var client in _clients)
            client.Disconnect();
        await Stop();
        GC.SuppressFinalize(this);
    }

    [Fact]
    public async Task TheSameSecretOpensTheSameAccountAndNoOtherDoes()
    {
        var first = await SignIn("the secret of an installation");
        var again = await SignIn("the secret of an installation");
        var other = await SignIn("the secret of another installation");
        Assert.Equal(first.Accounts.BackendId, again.Accounts.BackendId);
        Assert.NotEqual(first.Accounts.BackendId, other.Accounts.BackendId);
        Assert.Equal(ServiceError.NotSignedIn, (await Refusal(Open(), "GetUserInventory", null)).Code);
    }

    [Fact]
    public async Task APurchaseTakesItsPriceAndGivesItsItem()
    {
        var client = await SignIn();
        var before = await Inventory(client);
        Assert.Equal((100, 1500), (before.VirtualCurrency["GE"], before.VirtualCurrency["GO"]));

        var purchase = new PurchaseRequest { StoreId = "skins", ItemId = "tracker-arctic", VirtualCurrency = "GE", Price = 150 };
        Assert.Equal(ServiceError.InsufficientFunds, (await Refusal(client, "PurchaseItem", purchase)).Code);
        purchase.Price = 1;
        Assert.Equal(ServiceError.WrongPrice, (await Refusal(client, "PurchaseItem", purchase)).Code);
        var owned = new PurchaseRequest { StoreId = "skins", ItemId = "pyro", VirtualCurrency = "GO", Price = 1800 };
        Assert.Equal(ServiceError.InvalidRequest, (await Refusal(client, "PurchaseItem", owned)).Code);
        Assert.Equivalent(before, await Inventory(client));

        // A pack of currency turns into what it holds and leaves nothing behind.
        await Call<PurchaseResult>(client, "PurchaseItem",
            new PurchaseRequest { StoreId = "currency", ItemId = "gold_pouch", VirtualCurrency = "GE", Price = 40 });
        var after = await Inventory(client);
        Assert.Equal((60, 2000, before.Inventory.Count), (after.VirtualCurrency["GE"], after.VirtualCurrency["GO"], after.Inventory.Count));
    }

    [Fact]
    public async Task AThousandPurchasesAtOnceNeverOverdraw()
    {
        var clients = new[] { await SignIn("one secret for two machines"), await SignIn("one secret for two machines") };
        var (bought, refused) = (0, 0);
        for (var i = 0; i < 1000; i++)
            clients[i % 2].Accounts.Call<PurchaseResult>(
                "PurchaseItem",
                new PurchaseRequest { StoreId = "currency", ItemId = "gem_pouch", VirtualCurrency = "GO", Price = 600 },
                _ => bought++,
                error => refused += error.Code == ServiceError.InsufficientFunds ? 1 : 0);
        await Until(() => bought + refused == 1000);
        var rest = await Inventory(clients[0]);
        Assert.Equal((2, 300, 130), (bought, rest.VirtualCurrency["GO"], rest.VirtualCurrency["GE"]));
    }

    [Fact]
    public async Task PasswordsAreHashedBesideTheOthersRequests()
    {
        var (busy, other) = (await SignIn(), await SignIn());
        var order = new List<string>();
        for (var i = 0; i < 3; i++)
        {
            var request = new AddCredentialsRequest { Email = "busy@example.org", Password = $"password {i}" };
            busy.Accounts.Call<object>("AddCredentials", request, _ => order.Add("hashed"), error => Assert.Fail(error.Report));
        }
        busy.Accounts.Call<object>("GetUserInventory", null, _ => order.Add("own"), error => Assert.Fail(error.Report));
        other.Accounts.Call<object>("GetUserInventory", null, _ => order.Add("other"), error => Assert.Fail(error.Report));
        _clients.Reverse();
        await Until(() => order.Count == 5);
        Assert.Equal("own", order[^1]);
        Assert.True(order.IndexOf("other") < order.LastIndexOf("hashed"), string.Join(' ', order));
    }

    /// <summary>The last requests of a line that has hung up are still carried out, the one that was being worked on isn't.</summary>
    [Fact]
    public async Task TheRightPasswordOfOneAccountOpensNoOtherAfterHangingUp()
    {
        foreach (var email in (string[])["thief@example.org", "victim@example.org"])
        {
            var (client, isDone) = (await SignIn(), false);
            client.Accounts.Call<object>("AddCredentials", new AddCredentialsRequest { Email = email, Password = $"the password of {email}" },
                _ => isDone = true, error => Assert.Fail(error.Report));
            await Until(() => isDone);
        }
        var line = await Route.Open();
        line.Start();
        line.Send(Envelope.Of(1, new Greeting(Greeting.OwnVersion, ContentFingerprint.Current)).ToBytes());
        Send("SignIn", new SignInRequest { Kind = CredentialKind.Email, Credential = "thief@example.org", Password = "the password of thief@example.org" });
        for (var guess = 0; guess < 12; guess++)
            Send("SignIn", new SignInRequest { Kind = CredentialKind.Email, Credential = "victim@example.org", Password = "a guess" });
        Send("Link", new LinkRequest { Kind = CredentialKind.Device, Credential = "what would open it from now on" });
        Send("SignIn", new SignInRequest { Credential = "the last that the line asks for", CreateAccount = true });
        line.Close();

        var isOver = false;
        while (!isOver)
            isOver = await IsKnown("the last that the line asks for");
        Assert.False(await IsKnown("what would open it from now on"));

        void Send(string name, object request) => line.Send(new Envelope(2, name, Json.Write(request)).ToBytes());

        async Task<bool> IsKnown(string secret)
        {
            bool? isKnown = null;
            Open().Accounts.SignIn(new() { Credential = secret }, _ => isKnown = true, _ => isKnown = false);
            await Until(() => isKnown is not null, frames: 10);
            return isKnown!.Value;
        }
    }

    [Fact]
    public async Task AScriptThatFailsSaysWhyAndChangesNothing()
    {
        var client = await SignIn();
        var before = await Inventory(client);
        Assert.Equal("There is no such mission.", (await Run(client, "RequestMissionChest", new { GUID = "no-such" })).Error?.Message);
        Assert.Equal("The mission is not finished.", (await Run(client, "RequestMissionChest", new { GUID = "rank-stalker" })).Error?.Message);
        Assert.Equivalent(before, await Inventory(client));

        Assert.Null((await Run(client, "RequestMissionChest", new { GUID = "field-guide" })).Error);
        Assert.Equal("This mission has been rewarded.", (await Run(client, "RequestMissionChest", new { GUID = "field-guide" })).Error?.Message);
        var after = await Inventory(client);
        Assert.Equal(before.VirtualCurrency["GO"] + 100, after.VirtualCurrency["GO"]);
        Assert.Equal(before.VirtualCurrency["GE"] + 10, after.VirtualCurrency["GE"]);
    }

    [Fact]
    public async Task RanksAreSoldInBlocksAndRaiseTheLevel()
    {
        var client = await SignIn();
        string[] all = ["healthTable", "speedTable", "attackTable", "armorTable"];
        var tooFar = await Run(client, "PurchaseModUpgrade", new { Keys = new[] { "healthTable" }, Values = new[] { 6 }, Cost = 0 });
        Assert.NotNull(tooFar.Error);
        var answer = await Run(client, "PurchaseModUpgrade", new { Keys = all, Values = new[] { 5, 5, 5, 5 }, Cost = 0 });
        Assert.False(answer.FunctionResult!.Value.GetProperty("Success").GetBoolean());
        answer = await Run(client, "PurchaseModUpgrade", new { Keys = new[] { "speedTable", "speedTable" }, Values = new[] { 1, 2 }, Cost = 0 });
        Assert.True(answer.FunctionResult!.Value.GetProperty("Success").GetBoolean());
        Assert.Equal(3, answer.FunctionResult!.Value.GetProperty("UpdateMod").GetProperty("Speed").GetInt32());
        Assert.Equal(1500 - 100 - 140 - 180, (await Inventory(client)).VirtualCurrency["GO"]);
    }

    [Fact]
    public async Task TheDatabaseTellsListenersAndKeepsStrangersOut()
    {
        var (a, b) = (await SignIn(), await SignIn());
        var state = $"Players/{a.Accounts.BackendId}/State";
        var seen = new List<object?>();
        b.Database.Root.Child(state).ValueChanged += snapshot => seen.Add(snapshot.Value);
        await Until(() => seen.Count == 1);
        a.Database.Root.Child(state).SetValue(2);
        await Until(() => seen.Count == 2);

        ServiceError? refusal = null;
        b.Database.Root.Child(state).SetValue(7, failed: error => refusal = error);
        await Until(() => refusal is not null && seen[^1] is 2L);

        a.Database.Root.Child(state).SetOnDisconnect(0);
        await Until(() => true, 5);
        a.Disconnect();
        await Until(() => seen[^1] is 0L);
    }

    [Fact]
    public async Task ARoomKeepsTypesOrderAndSeats()
    {
        var (a, b) = (await InRoom("arena"), await InRoom("arena"));
        Assert.Equal((1, 2, true, false), (a.Relay.LocalPlayer.ActorNumber, b.Relay.LocalPlayer.ActorNumber, a.Relay.IsMasterClient, b.Relay.IsMasterClient));

        var order = new List<string>();
        b.Relay.PlayerPropertiesChanged += (player, changes) => order.Add($"{player.ActorNumber} {string.Join(' ', changes.Keys)}");
        b.Relay.EventReceived += (code, content, sender) => order.Add($"{sender} event {code} {content}");
        a.Relay.SetPlayerProperties(new() { ["Skin"] = "duskraptor", ["Stats"] = new[] { 1, 2, 3, 4 } });
        a.Relay.RaiseEvent(1, 0.5f, cached: true);
        a.Relay.SetPlayerProperties(new() { ["IsReady"] = true });
        a.Relay.CurrentRoom!.SetCustomProperties(new() { ["Seed"] = 7, ["StartTime"] = 7f, ["Map"] = "7", ["Ranked"] = false });
        await Until(() => b.Relay.CurrentRoom!.CustomProperties.ContainsKey("Ranked"));
        Assert.Equal(["1 Skin Stats", "1 event 1 0.5", "1 IsReady"], order);
        Assert.Equal([7, 7f, "7", false], ((string[])["Seed", "StartTime", "Map", "Ranked"]).Select(key => b.Relay.CurrentRoom!.CustomProperties[key]));
        Assert.Equal([1, 2, 3, 4], (int[])b.Relay.CurrentRoom!.Find(1)!.CustomProperties["Stats"]!);

        a.Disconnect();
        await Until(() => b.Relay.IsMasterClient);
        Assert.True(b.Relay.CurrentRoom!.Find(1)!.IsInactive);
        var back = await SignIn(_secrets[a]);
        back.Relay.RejoinRoom("arena");
        await Until(() => back.Relay.InRoom && b.Relay.CurrentRoom.PlayerCount == 2);
        Assert.Equal(1, back.Relay.LocalPlayer.ActorNumber);
    }

    [Fact]
    public async Task TheMatcherLeadsAPlayerIntoAGame()
    {
        var client = await SignIn();
        var root = client.Database.Root;
        var entry = root.Child("Matches/group_entries").Push();
        string? group = null, gameEntry = null, game = null;
        var ready = false;
        entry.ValueChanged += snapshot => group = snapshot.Child("groupId").Value as string;
        entry.SetRawJson($"{{\"backendId\":\"{client.Accounts.BackendId}\",\"regionKey\":\"THORNMAWlocal\" }}");
        await Until(() => group is not null);
        root.Child($"Matches/groups/{group}").ValueChanged += snapshot =>
        {
            Assert.Equal(client.Accounts.BackendId, snapshot.Child("backendIds/~RoomCreator").Value);
            gameEntry = snapshot.Child("gameEntryId").Value as string;
        };
        root.Child($"Matches/groups/{group}/skins/~RoomCreator").SetValue("pyro");
        await Until(() => gameEntry is not null);
        root.Child($"Matches/game_entries/{gameEntry}").ValueChanged += snapshot => game = snapshot.Child("gameId").Value as string;
        await Until(() => game is not null);
        root.Child($"Matches/games/{game}").ValueChanged += snapshot => ready = snapshot.Child("readyToBegin").Value is true;
        root.Child($"Matches/games/{game}/counter/~GameCreator").SetValue(0);
        await Until(() => ready);
    }

    [Fact]
    public async Task InputsReachTheServerAndComeBackDecided()
    {
        var (a, b) = (await InRoom("duel"), await InRoom("duel"));
        a.Relay.StartMatch([1, 2, 0], null);
        await Until(() => a.Relay.Match is not null && b.Relay.Match is not null);
        Assert.Equal(a.Relay.Match!.Id, b.Relay.Match!.Id);
        Assert.Equal([1, 2, 0], b.Relay.Match.Actors);

        var sessions = new[] { a, b }.Select(client => new CountingGame(client.Relay.Match!, client.Relay.LocalPlayer.ActorNumber)).ToArray();
        await Until(() =>
        {
            foreach (var session in sessions)
                session.Update();
            return sessions.All(session => session.Verified >= 60);
        });
        Assert.Equal(sessions[0].StateAt(60), sessions[1].StateAt(60));
        Assert.NotEqual(0, sessions[0].StateAt(60));
    }

    private readonly Dictionary<ServiceClient, string> _secrets = [];

    protected ServiceClient Open(ServerRoute? route = null)
    {
        _clients.Add(new ServiceClient(route ?? Route));
        return _clients[^1];
    }

    protected async Task<ServiceClient> SignIn(string? secret = null)
    {
        var client = Open();
        _secrets[client] = secret ??= Guid.NewGuid().ToString();
        client.Accounts.SignIn(new() { Kind = CredentialKind.Device, Credential = secret, CreateAccount = true }, _ => { }, error => Assert.Fail(error.Report));
        await Until(() => client.Accounts.IsSignedIn);
        foreach (var script in new[] { "OnLogin_InitPlayerStatistics", "OnLogin_InitPlayerData", "OnLogin_InitPlayerInventory" })
            Assert.Null((await Run(client, script, null)).Error);
        client.Relay.Connect();
        await Until(() => client.Relay.IsConnectedAndReady);
        return client;
    }

    protected async Task<ServiceClient> InRoom(string name)
    {
        var client = await SignIn();
        client.Relay.JoinOrCreateRoom(name, new RoomOptions { MaxPlayers = 7, PlayerTtl = 120_000 });
        await Until(() => client.Relay.InRoom);
        return client;
    }

    private async Task<T> Call<T>(ServiceClient client, string name, object? request) where T : class
    {
        T? answer = null;
        client.Accounts.Call<T>(name, request, result => answer = result, error => Assert.Fail(error.Report));
        await Until(() => answer is not null);
        return answer!;
    }

    protected async Task<ServiceError> Refusal(ServiceClient client, string name, object? request)
    {
        ServiceError? refusal = null;
        client.Accounts.Call<object>(name, request, _ => Assert.Fail($"{name} was answered."), error => refusal = error);
        await Until(() => refusal is not null);
        return refusal!;
    }

    private Task<ScriptResult> Run(ServiceClient client, string function, object? parameter) =>
        Call<ScriptResult>(client, "ExecuteCloudScript", new ScriptRequest { FunctionName = function, FunctionParameter = parameter });

    private Task<InventoryResult> Inventory(ServiceClient client) => Call<InventoryResult>(client, "GetUserInventory", null);

    /// <summary>Runs all clients until the condition holds, for at least so many frames.</summary>
    protected async Task Until(Func<bool> condition, int frames = 1)
    {
        var patience = Stopwatch.StartNew();
        for (var frame = 1; ; frame++)
        {
            foreach (var client in _clients.ToArray())
                client.Dispatch();
            if (frame >= frames && condition())
                return;
            Assert.True(patience.Elapsed < TimeSpan.FromSeconds(20), "Nothing came of it within 20 seconds.");
            await Task.Delay(2);
        }
    }
}
