using System.Diagnostics;
using Thornmaw.Server;
using Thornmaw.Services;

namespace Thornmaw.Benchmarks.Services;

/// <summary>
/// Fills a server with matches and prints how long an input takes from one player's machine until the server has decided
/// it and told another one: beyond the tick itself, that is the relay's own delay. The players live in other processes.
/// </summary>
internal static class RelayLoad
{
    private const int Seats = 6;
    private static readonly string Secret = "load tests sign in with this";

    public static async Task<int> Run(string[] args)
    {
        if (args is ["players", var port, var first, var count])
            return await Play(int.Parse(port), int.Parse(first), int.Parse(count));
        var rooms = args.Length > 0 ? int.Parse(args[0]) : 200;
        var processes = Math.Min(4, rooms);
        var data = Directory.CreateTempSubdirectory("thornmaw-load-");
        await using var server = await GameServer.Start(new ServerOptions { Port = 0, DataFolder = data.FullName, IsPlain = true });
        Console.WriteLine($"{rooms} rooms of {Seats} players, each sending 60 inputs a second, in {processes} processes");
        var players = Enumerable.Range(0, processes)
            .Select(index =>
            Process.Start(new ProcessStartInfo(Environment.ProcessPath!, ["relay", "players", $"{server.Port}", $"{rooms * index / processes}",
                $"{rooms * (index + 1) / processes - rooms * index / processes}"])
            { RedirectStandardOutput = true })!).ToArray();
        var delays = new List<double>();
        foreach (var process in players)
            delays.AddRange((await process.StandardOutput.ReadToEndAsync()).Split('\n', StringSplitOptions.RemoveEmptyEntries).Select(double.Parse));
        delays.Sort();
        if (delays.Count == 0)
            return 1;
        Console.WriteLine(
            $"added delay: median {delays[delays.Count / 2]:0.00} ms, 99th percentile {delays[delays.Count * 99 / 100]:0.00} ms, of {delays.Count} inputs");
        return 0;
    }

    private static async Task<int> Play(int port, int first, int count)
    {
        var clients = new List<ServiceClient>();
        for (var i = 0; i < count * Seats; i++)
        {
            var channel = await WebSocketChannel.Connect(new Uri($"ws://localhost:{port}"), null, CancellationToken.None);
            var client = new ServiceClient(channel, "localhost");
            _ = channel.Run();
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
        var clock = Stopwatch.StartNew();
        while (clock.Elapsed < TimeSpan.FromSeconds(12))
        {
            foreach (var player in players)
                player.Update(isWarm: clock.Elapsed > TimeSpan.FromSeconds(3));
            Thread.Sleep(1);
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
