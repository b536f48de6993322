using System.Diagnostics;
using System.Net.WebSockets;
using Thornmaw.Server;
using Thornmaw.Services;

namespace Thornmaw.Benchmarks.Services;

/// <summary>
/// One address does its worst with all the lines that it may have, in one way after another, while a player from elsewhere goes on.
/// Prints how long that player's answers and new sign-ins take, and what the server spends in memory and log. The server runs in
/// a process of its own, behind a proxy that says where everybody comes from.
/// </summary>
internal static class Attack
{
    private const int Lines = 60;
    private const string Attacker = "203.0.113.7";
    private const string Bystander = "198.51.100.2";
    private const long MemoryLimit = 300L << 20;
    private const double LogLimitPerHour = 1 << 20;

    private static readonly Dictionary<string, Func<Uri, List<string>, Task>> Waves = new()
    {
        ["nothing"] = (_, _) => Task.Delay(100),
        ["profiles, then hung up"] = (address, accounts) => Hurl(address, 5, _ => Script("GetPlayerProfiles", new { BackendIds = accounts })),
        ["catalogues, never read"] = (address, _) =>
            Hurl(address, 300, _ => Call("GetCatalogItems", """{"CatalogVersion":"Characters"}"""), seconds: 10),
        ["deep paths watched"] = (address, _) => Hurl(address, 1900, Watch, seconds: 15),
        ["waiting requests"] = (address, _) => Hurl(address, 8, _ => Call("WritePlayerEvent", new string('x', Limits.MessageBytes - 100)), seconds: 5),
        ["half letters"] = (address, _) => Hurl(address, 1900, _ => Call("WritePlayerEvent", """{"EventName":"e","Body":{"a":"\ud83d"}}""")),
        ["wrong passwords"] = (address, _) =>
            Hurl(address, 5, number => Call("SignIn", $$"""{"Kind":5,"Credential":"{{number}}@example.org","Password":"guess"}""")),
    };

    public static async Task<int> Run(string[] args)
    {
        if (args is ["server", var folder, .. var encrypted])
            return await Serve(folder, isPlain: encrypted.Length == 0);
        if (args is ["wave", var target, var wave])
            return await Repeat(new Uri(target), Waves[wave]);
        var length = TimeSpan.FromSeconds(args.Length > 0 ? int.Parse(args[0]) : 20);
        var data = Directory.CreateTempSubdirectory("thornmaw-attack-");
        using var server = Start("attack", "server", data.FullName);
        var logged = 0L;
        server.ErrorDataReceived += (_, line) => Interlocked.Add(ref logged, line.Data?.Length + 1 ?? 0);
        server.BeginErrorReadLine();
        var address = new Uri($"ws://localhost:{await server.StandardOutput.ReadLineAsync()}");
        var bystander = await Flood.Join(RouteFrom(address, Bystander));
        var change = new UpdateUserDataRequest { Data = new() { ["DevicesInfo"] = "" } };
        var writes = await Flood.TimeAnswers(bystander, length / 2, "UpdateUserData", change);
        Console.WriteLine($"what the store keeps, as it does a purchase: answers {Flood.Summary(writes)}");

        var (began, memory, isGood) = (Stopwatch.StartNew(), MemoryOf(server), true);
        foreach (var name in Waves.Keys)
        {
            // In a process of its own: the player's answers would otherwise wait behind the attacker's requests before they are even sent.
            using var attacker = Start("attack", "wave", address.ToString(), name);
            await attacker.StandardOutput.ReadLineAsync();
            using var stop = new CancellationTokenSource(length);
            var signingIn = TimeSignIns(address, stop.Token);
            var answers = await Flood.TimeAnswers(bystander, length);
            var (signIns, grown) = (await signingIn, MemoryOf(server) - memory);
            attacker.Kill();
            isGood &= answers[answers.Count * 99 / 100] < 100 && signIns.Count > 0 && grown < MemoryLimit;
            Console.WriteLine($"{name}: answers {Flood.Summary(answers)}; {signIns.Count} sign-ins, worst {signIns.DefaultIfEmpty().Max():0} ms; "
                + $"memory {grown >> 20:+0;-0} MB");
        }
        var perHour = Interlocked.Read(ref logged) / began.Elapsed.TotalHours;
        Console.WriteLine($"log: {perHour / 1024:0} KB an hour");
        server.StandardInput.Close();
        await server.WaitForExitAsync();
        data.Delete(recursive: true);
        return isGood && perHour < LogLimitPerHour ? 0 : 1;
    }

    internal static Process Start(params string[] args) => Process.Start(new ProcessStartInfo(Environment.ProcessPath!, args)
    {
        RedirectStandardInput = true,
        RedirectStandardOutput = true,
        RedirectStandardError = true,
    })!;

    private static async Task<int> Serve(string folder, bool isPlain)
    {
        await using var server = await GameServer.Start(new ServerOptions { Port = 0, DataFolder = folder, IsPlain = isPlain });
        Console.WriteLine(server.Port);
        if (!isPlain)
            Console.WriteLine(server.Fingerprint);
        await Console.In.ReadToEndAsync();
        return 0;
    }

    /// <summary>Repeats the attack until this process is killed, or the process that started it has gone.</summary>
    private static async Task<int> Repeat(Uri address, Func<Uri, List<string>, Task> wave)
    {
        var accounts = await FillAccounts(address);
        Console.WriteLine("ready");
        var end = Task.Run(Console.In.ReadToEnd);
        while (!end.IsCompleted)
            await wave(address, accounts);
        return 0;
    }

    private static long MemoryOf(Process server)
    {
        server.Refresh();
        return server.WorkingSet64;
    }

    /// <summary>In milliseconds, from the first byte to the answer, one new player after another.</summary>
    private static async Task<List<double>> TimeSignIns(Uri address, CancellationToken stop)
    {
        var times = new List<double>();
        while (!stop.IsCancellationRequested)
        {
            var clock = Stopwatch.StartNew();
            var client = new ServiceClient(RouteFrom(address, $"198.51.100.{3 + times.Count % 200}"));
            client.Accounts.SignIn(new() { Credential = Guid.NewGuid().ToString(), CreateAccount = true }, _ => { }, _ => { });
            await RelayLoad.Until([client], one => one.Accounts.IsSignedIn);
            times.Add(clock.Elapsed.TotalMilliseconds);
            client.Disconnect();
            await Task.Delay(300, CancellationToken.None);
        }
        return times;
    }

    /// <summary>Accounts that hold as much as they may. Their ids are what the profile requests ask for.</summary>
    private static async Task<List<string>> FillAccounts(Uri address)
    {
        var ids = new List<string>();
        for (var index = 0; index < 50; index++)
        {
            var client = new ServiceClient(RouteFrom(address, Attacker));
            var isFilled = false;
            client.Accounts.SignIn(new() { Credential = $"an attacker's secret {index}", CreateAccount = true }, _ => { }, _ => { });
            var data = new UpdateUserDataRequest { Data = new() { ["DevicesInfo"] = new string('"', Limits.TextLength) } };
            client.Accounts.Call<object>("UpdateUserData", data, _ => isFilled = true, error => throw new InvalidOperationException(error.Report));
            await RelayLoad.Until([client], _ => isFilled);
            ids.Add(client.Accounts.BackendId);
            client.Disconnect();
        }
        return ids;
    }

    /// <summary>All lines send their requests at once, read no answer, and hang up when the seconds are over.</summary>
    private static async Task Hurl(Uri address, int requests, Func<int, Envelope> request, double seconds = 0.5) =>
        await Task.WhenAll(Enumerable.Range(0, Lines).Select(async line =>
        {
            try
            {
                using var socket = await Connect(address, Attacker);
                await Send(Envelope.Of(1, new Greeting(Greeting.OwnVersion, ContentFingerprint.Current)));
                await Send(new Envelope(2, "SignIn", $$"""{"Credential":"an attacker's secret {{line % 50}}"}"""));
                for (var number = 0; number < requests; number++)
                    await Send(request(number) with { Number = number + 3 });
                await Task.Delay(TimeSpan.FromSeconds(seconds));

                Task Send(Envelope message) =>
                    socket.SendAsync(message.ToBytes(), WebSocketMessageType.Binary, true, new CancellationTokenSource(15_000).Token);
            }
            catch (Exception cut) when (cut is WebSocketException or IOException or OperationCanceledException)
            {
                // The server has cut this line off.
            }
        }));

    private static Envelope Call(string name, string json) => new(0, name, json);

    private static Envelope Script(string name, object parameter) =>
        Call("ExecuteCloudScript", Json.Write(new ScriptRequest { FunctionName = name, FunctionParameter = parameter }));

    private static Envelope Watch(int number) =>
        Envelope.Of(0, new WatchNode($"Players/{number}/{string.Join('/', Enumerable.Repeat(Guid.NewGuid().ToString("N")[..20], 10))}"));

    private static ServerRoute RouteFrom(Uri address, string sender) =>
        new(async () => new WebSocketChannel(await Connect(address, sender), Limits.AnswerBytes));

    private static async Task<ClientWebSocket> Connect(Uri address, string sender)
    {
        var socket = new ClientWebSocket();
        socket.Options.SetRequestHeader("X-Forwarded-For", sender);
        await socket.ConnectAsync(address, CancellationToken.None);
        return socket;
    }
}
