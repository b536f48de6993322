using Xunit;

namespace Thornmaw.Services.Tests;

public sealed class HostileTests
{
    private const int Messages = 100_000;

    /// <summary>Damaged, oversized and out-of-turn messages: the server lives on, and a bystander's things stay as they were.</summary>
    [Fact]
    public async Task NothingThatAClientSendsHurtsOthers()
    {
        var faults = new List<string>();
        using var core = new ServiceCore(new ServiceOptions { Content = ServerContent.Read(), Log = text => { lock (faults) faults.Add(text); } });
        var bystander = Connect(core);
        await SignIn(bystander, "the bystander's own secret");
        bystander.Relay.Connect();
        bystander.Relay.JoinOrCreateRoom("quiet", new RoomOptions { MaxPlayers = 1 });
        var before = await Inventory(bystander);

        var random = new Random(11);
        string[] names =
        [
            "SignIn", "Link", "GetCombinedInfo", "UpdateUserData", "PurchaseItem", "AddFriend",
                "ExecuteCloudScript", "WritePlayerEvent", "db.write", "db.read", "db.watch",
            "db.farewell", "relay.enter", "relay.rejoin", "relay.room", "relay.player", "relay.team",
                "relay.raise", "relay.call", "relay.start", "relay.leave", "!", "",
        ];
        object?[] odd =
        [
            null, true, -1, int.MinValue, 0.5f, double.NaN, "", "quiet", "Players/x/State",
                "{\"Credential\":\"x\"}", "{\"ItemId\":null,\"Price\":-5}", "{", new string('a', 70_000),
            new byte[] { 1, 2 }, new[] { 1, 2 }, new List<object?> { "quiet", true, true, null, null, null, "", null },
                new List<object?> { "Players/x", null }, new List<object?> { null, null },
            new Dictionary<string, object?> { ["a"] = new List<object?> { 1 } },
                $"{{\"BackendId\":\"{bystander.Accounts.BackendId}\",\"FunctionName\":\"SpendCurrency\"}}",
            new List<object?> { $"Players/{bystander.Accounts.BackendId}/State", 9L }, new List<object?> { 1, null, true, true },
        ];
        IChannel? attacker = null;
        var isOpen = false;
        for (var i = 0; i < Messages; i++)
        {
            if (!isOpen)
            {
                (var own, var server) = MemoryChannel.CreatePair();
                (attacker, isOpen) = (own, true);
                own.Closed = () => isOpen = false;
                core.Accept(server);
                own.Start();
                own.Send(Envelope.Of(1, new Greeting(Greeting.OwnVersion, ContentFingerprint.Current)).ToBytes());
                if (random.Next(2) == 0)
                    own.Send(new Envelope(1, "SignIn", "{\"Credential\":\"the attacker's own secret\",\"CreateAccount\":true}").ToBytes());
            }
            var message = new Envelope(random.Next(3), names[random.Next(names.Length)], odd[random.Next(odd.Length)]).ToBytes();
            if (random.Next(4) == 0)
                message[random.Next(message.Length)] = (byte)random.Next(256);
            if (random.Next(8) == 0)
                message = message[..random.Next(message.Length)];
            attacker!.Send(message);
        }

        Assert.Equivalent(before, await Inventory(bystander));
        Assert.Equal("quiet", bystander.Relay.CurrentRoom?.Name);
        Assert.DoesNotContain(faults, fault => fault.Contains("failed"));
    }

    private static ServiceClient Connect(ServiceCore core)
    {
        var (client, server) = MemoryChannel.CreatePair();
        core.Accept(server);
        return new ServiceClient(client);
    }

    private static async Task SignIn(ServiceClient client, string secret)
    {
        client.Accounts.SignIn(new() { Credential = secret, CreateAccount = true }, _ => { }, error => Assert.Fail(error.Report));
        while (!client.Accounts.IsSignedIn)
            await Frame(client);
        var done = false;
        client.Accounts.RunScript("OnLogin_InitPlayerInventory", null, _ => done = true, error => Assert.Fail(error.Report));
        while (!done)
            await Frame(client);
    }

    private static async Task<InventoryResult> Inventory(ServiceClient client)
    {
        InventoryResult? inventory = null;
        client.Accounts.Call<InventoryResult>("GetUserInventory", null, result => inventory = result, error => Assert.Fail(error.Report));
        while (inventory is null)
            await Frame(client);
        return inventory;
    }

    private static Task Frame(ServiceClient client)
    {
        client.Dispatch();
        return Task.Delay(1);
    }
}
