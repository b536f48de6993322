using System.Diagnostics;
using Thornmaw.Server;
using Thornmaw.Services;

namespace Thornmaw.Benchmarks.Services;

/// <summary>
/// One client sends the most expensive requests there are, as fast as it may and with a full burst first. Prints what that
/// adds to a bystander's answers, and how memory and store grow from one third of the run to the next. A client of an idle
/// server is timed beside it, which shows what the machine's own hitches add.
/// </summary>
internal static class Flood
{
    private const double SafeShare = 0.9;

    public static async Task<int> Run(string[] args)
    {
        var third = TimeSpan.FromSeconds((args.Length > 0 ? int.Parse(args[0]) : 150) / 3.0);
        var data = Directory.CreateTempSubdirectory("thornmaw-flood-");
        var server = await GameServer.Start(new ServerOptions { Port = 0, DataFolder = data.FullName });
        var route = ServerRoute.OverNetwork(new Uri($"wss://localhost:{server.Port}"), server.Fingerprint);
        var (bystander, flooder, hasher) = (await Join(route), await Join(route), await Join(route));
        using var idleServer = new ServiceCore(new() { Content = ServerContent.Read() });
        var control = await Join(ServerRoute.InProcess(() => idleServer));

        // Passwords hold back their sender's later requests, so they get a line of their own.
        for (var i = 0; i < 1500; i++)
            hasher.Accounts.Call<object>("AddCredentials", new AddCredentialsRequest { Email = "a@example.org", Password = "long enough" }, _ => { }, _ => { });
        using var stop = new CancellationTokenSource();
        var flooding = Task.Run(() => Send(flooder, stop.Token));
        var worst = 0.0;
        for (var part = 1; part <= 3; part++)
        {
            var timingControl = Task.Run(() => TimeAnswers(control, third));
            var (delays, idle) = (await TimeAnswers(bystander, third), await timingControl);
            worst = Math.Max(worst, delays[^1] - idle[idle.Count / 2]);
            Console.WriteLine($"after {third.TotalSeconds * part:0} s: answers {Summary(delays)}; idle server {Summary(idle)}; "
                + $"memory {GC.GetTotalMemory(forceFullCollection: true) >> 20} MB; store {data.GetFiles().Sum(file => file.Length) >> 20} MB");
        }
        await stop.CancelAsync();
        Console.WriteLine($"{await flooding} requests added at most {worst:0.0} ms; the sender was {(flooder.Relay.InRoom ? "never " : "")}cut off");
        await server.DisposeAsync();
        data.Delete(recursive: true);
        return worst < 100 ? 0 : 1;
    }

    internal static string Summary(List<double> delays) =>
        $"median {delays[delays.Count / 2]:0.0}, 99th percentile {delays[delays.Count * 99 / 100]:0.0}, worst {delays[^1]:0.0} ms";

    internal static async Task<ServiceClient> Join(ServerRoute route)
    {
        var client = new ServiceClient(route);
        client.Accounts.SignIn(new() { Credential = Guid.NewGuid().ToString(), CreateAccount = true }, _ => { }, _ => { });
        client.Accounts.RunScript("OnLogin_InitPlayerData", null, _ => { }, _ => { });
        client.Relay.Connect();
        client.Relay.JoinOrCreateRoom("shared", new RoomOptions());
        await RelayLoad.Until([client], one => one.Relay.InRoom);
        return client;
    }

    /// <summary>In milliseconds, sorted.</summary>
    internal static async Task<List<double>> TimeAnswers(ServiceClient client, TimeSpan length, string request = "GetUserInventory", object? body = null)
    {
        var (delays, clock) = (new List<double>(), Stopwatch.StartNew());
        while (clock.Elapsed < length)
        {
            var (asked, isAnswered) = (clock.Elapsed, false);
            client.Accounts.Call<object>(request, body, _ => isAnswered = true, error => throw new InvalidOperationException(error.Report));
            while (!isAnswered)
            {
                Thread.Sleep(1);
                client.Dispatch();
            }
            delays.Add((clock.Elapsed - asked).TotalMilliseconds);
            await Task.Delay(20);
        }
        delays.Sort();
        return delays;
    }

    private static int Send(ServiceClient client, CancellationToken stop)
    {
        var (clock, sent, bytes) = (Stopwatch.StartNew(), 0, 0L);
        while (!stop.IsCancellationRequested)
        {
            var seconds = (clock.Elapsed.TotalSeconds + Limits.BurstSeconds) * SafeShare;
            while (sent < seconds * Limits.MessagesPerSecond)
                bytes += SendOne(client, sent++, mayBeLarge: bytes < (long)sent * Limits.BytesPerSecond / Limits.MessagesPerSecond);
            client.Dispatch();
            Thread.Sleep(5);
        }
        return sent;
    }

    /// <summary>Returns about how many bytes it took.</summary>
    private static int SendOne(ServiceClient client, int number, bool mayBeLarge)
    {
        var (self, text) = (client.Accounts.BackendId, new string('x', mayBeLarge ? Limits.TextLength - 100 : 1));
        switch (number % 7)
        {
            case 0:
                Call("WritePlayerEvent", new PlayerEventRequest { EventName = "noise", Body = new() { ["text"] = text } });
                return text.Length + 100;
            case 1:
                Call("UpdateUserData", new UpdateUserDataRequest { Data = new() { ["DevicesInfo"] = number % 100 == 1 ? text : "" } });
                return (number % 100 == 1 ? text.Length : 0) + 100;
            case 2:
                client.Accounts.RunScript("GetPlayerProfiles", new { BackendIds = Enumerable.Repeat(self, 100) }, _ => { }, _ => { });
                return 2100;
            case 3:
                Call("GetCatalogItems", new CatalogRequest { CatalogVersion = "Abilities" });
                return 100;
            case 4:
                client.Request(new WatchNode($"Players/{self}/Season/{number}"));
                return 100;
            case 5:
                client.Database.Root.Child($"Players/{self}/Region").SetValue($"{number}");
                return 100;
            default:
                client.Relay.RaiseEvent((byte)(number % 200), new byte[50], toAll: true, cached: true);
                return 600;
        }

        void Call(string name, object request) => client.Accounts.Call<object>(name, request, _ => { }, _ => { });
    }
}
