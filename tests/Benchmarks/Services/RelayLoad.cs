using System.Diagnostics;
using Thornmaw.Server;
using Thornmaw.Services;

namespace Thornmaw.Benchmarks.Services;

/// <summary>
/// Fills a server with matches and prints how long an input's way there and back takes, less what the server held it for
/// its tick. The players live in other processes. Most share one with hundreds, and their figure includes the wait for
/// their turn in it; one room has a process to itself that never sleeps, and its figure is the relay's own delay.
/// </summary>
internal static class RelayLoad
{
    private const int Seats = 6;
    private const int CrowdProcesses = 3;
    private static readonly string Secret = "load tests sign in with this";

    public static async Task<int> Run(string[] args)
    {
        if (args is ["players", var port, var first, var count])
            return await Play(int.Parse(port), int.Parse(first), int.Parse(count));
        var rooms = args.Length > 0 ? int.Parse(args[0]) : 200;
        var data = Directory.CreateTempSubdirectory("thornmaw-load-");
        var server = await GameServer.Start(new ServerOptions { Port = 0, DataFolder = data.FullName, IsPlain = true });
        Console.WriteLine($"{rooms} rooms of {Seats} players, each sending 60 inputs a second");
        var starts = Enumerable.Range(0, CrowdProcesses + 1).Select(index => 1 + (rooms - 1) * index / CrowdProcesses).ToArray();
        var crowd = starts.Zip(starts.Skip(1), (from, to) => Measure(server.Port, from, to - from)).ToArray();
        var probe = await Measure(server.Port, 0, 1);
        Print("added delay", probe);
        Print("with the wait in a crowded process", [.. (await Task.WhenAll(crowd)).SelectMany(delays => delays)]);
        await server.DisposeAsync();
        data.Delete(recursive: true);
        return probe.Count > 0 ? 0 : 1;
    }

    private static async Task<List<double>> Measure(int port, int first, int count)
    {
        string[] arguments = ["relay", "players", $"{port}", $"{first}", $"{count}"];
        using var process = Process.Start(new ProcessStartInfo(Environment.ProcessPath!, arguments) { RedirectStandardOutput = true })!;
        return [.. (await process.StandardOutput.ReadToEndAsync()).Split('\n', StringSplitOptions.RemoveEmptyEntries).Select(double.Parse)];
    }

    private static void Print(string what, List<double> delays)
    {
        delays.Sort();
        if (delays.Count > 0)
            Console.WriteLine($"{what}: median {delays[delays.Count / 2]:0.00} ms, 99th percentile {delays[delays.Count * 99 / 100]:0.00} ms");
    }

    private static async Task<int> Play(int port, int first, int count)
    {
        var clients = new List<ServiceClient>();
        for (var i = 0; i < count * Seats; i++)
        {
            var client = new ServiceClient(ServerRoute.OverNetwork(new Uri($"ws://localhost:{port}"), null));
            client.Accounts.SignIn(new() { Credential = $"{Secret} {first * Seats + i}", CreateAccount = true },
                _ => { }, error => throw new InvalidOperationException(error.Report));
            client.Relay.Connect();
            client.Relay.JoinOrCreateRoom($"room {first + i / Seats}", new RoomOptions { MaxPlayers = Seats });
            clients.Add(client);
        }
        await Until(clients, client => client.Relay.CurrentRoom?.PlayerCount == Seats);
        foreach (var client in clients.Where(client => client.Relay.IsMasterClient))
            client.Relay.StartMatch([1, 2, 3, 4, 5, 6], null);
        await Until(clients, client => client.Relay.Match is not null);

        var players = clients.Select(client => new LoadPlayer(client.Relay)).ToArray();
        // The probe starts sooner, and must measure only while the crowd plays.
        var isProbe = first == 0;
        var (warmSeconds, endSeconds) = isProbe ? (10, 18) : (5, 20);
        var clock = Stopwatch.StartNew();
        while (clock.Elapsed.TotalSeconds < endSeconds)
        {
            foreach (var player in players)
                player.Update(isWarm: clock.Elapsed.TotalSeconds > warmSeconds);
            Thread.Sleep(isProbe ? 0 : 1);
        }
        foreach (var delay in players.SelectMany(player => player.Delays))
            Console.WriteLine(delay.ToString("0.000"));
        return 0;
    }

    public static async Task Until(List<ServiceClient> clients, Func<ServiceClient, bool> condition)
    {
        while (!clients.TrueForAll(client => condition(client)))
        {
            foreach (var client in clients)
                client.Dispatch();
            await Task.Delay(2);
        }
    }
}
