using System.Diagnostics;
using System.Globalization;
using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Benchmarks.Services;

/// <summary>
/// Fills a server with matches of six players and prints what each costs it. They meet through the matcher, and the referee follows
/// every match, as it does when games are played. Server and players are processes of their own; on one machine the players take more
/// of it than the server does.
/// </summary>
internal static class Capacity
{
    private const int Seats = Searcher.Seats;
    private const int PlayerProcesses = 4;
    private static readonly TimeSpan LookEvery = TimeSpan.FromSeconds(20);

    public static async Task<int> Run(string[] args)
    {
        if (args is ["players", var port, var first, var count])
            return await Play(int.Parse(port), int.Parse(first), int.Parse(count));
        var rooms = args.Length > 0 ? int.Parse(args[0]) : 100;
        var length = TimeSpan.FromSeconds(args.Length > 1 ? int.Parse(args[1]) : 60);
        var data = Directory.CreateTempSubdirectory("thornmaw-capacity-");
        using var server = Attack.Start("attack", "server", data.FullName);
        var address = await server.StandardOutput.ReadLineAsync();
        var crowd = Enumerable.Range(0, PlayerProcesses).Select(index => (From: rooms * index / PlayerProcesses, To: rooms * (index + 1) / PlayerProcesses))
            .Where(part => part.To > part.From)
            .Select(part => Attack.Start("capacity", "players", address!, $"{part.From}", $"{part.To - part.From}")).ToList();
        foreach (var players in crowd)
            if (await players.StandardOutput.ReadLineAsync() is null)
                throw new InvalidOperationException(await players.StandardError.ReadToEndAsync());

        await Task.Delay(LookEvery);
        var (used, clock) = (server.TotalProcessorTime, Stopwatch.StartNew());
        await Task.Delay(length);
        server.Refresh();
        var cores = (server.TotalProcessorTime - used) / clock.Elapsed;
        Console.WriteLine($"{rooms * Seats} players in {rooms} refereed matches: {cores:0.00} cores and {server.WorkingSet64 >> 20} MB");
        var perCore = rooms * Seats / cores;
        Console.WriteLine($"one core for {perCore:0} players, {Environment.ProcessorCount} cores for {perCore * Environment.ProcessorCount:0}");

        var isRefereed = true;
        foreach (var players in crowd)
        {
            players.StandardInput.Close();
            var figures = (await players.StandardOutput.ReadToEndAsync()).Split('\n')[0].Split(' ');
            Console.WriteLine($"inputs there and back: median {figures[0]} ms, 99th percentile {figures[1]} ms, with the wait in a crowded process");
            isRefereed &= figures[2] == "True";
            players.Dispose();
        }
        server.StandardInput.Close();
        await server.WaitForExitAsync();
        data.Delete(recursive: true);
        return isRefereed ? 0 : 1;
    }

    private static async Task<int> Play(int port, int first, int count)
    {
        var route = ServerRoute.OverNetwork(new Uri($"ws://localhost:{port}"), null);
        var searchers = Enumerable.Range(first * Seats, count * Seats).Select(player => new Searcher(route, $"room {player / Seats}")).ToList();
        var clients = await Searcher.StartMatches(searchers);
        var rooms = clients.Chunk(Seats).ToArray();
        Console.WriteLine("ready");

        var players = clients.ConvertAll(client => new LoadPlayer(client.Relay, Input.WireSize, new Hand().Write));
        var (end, looked, refereed) = (Task.Run(Console.In.ReadToEnd), Stopwatch.StartNew(), new HashSet<ServiceClient>());
        for (var next = 0; !end.IsCompleted;)
        {
            foreach (var player in players)
                player.Update(isWarm: true);
            foreach (var client in clients)
                client.Dispatch();
            // A report makes the referee play all that it hasn't yet, so that its work is spread over the match.
            for (; looked.Elapsed / LookEvery * rooms.Length > next; next++)
            {
                var reporter = rooms[next % rooms.Length][0];
                reporter.Accounts.RunScript("PostGameUpdatePlayerRank", null, result =>
                {
                    if (result.Error?.Message.Contains("has not ended") == true)
                        refereed.Add(reporter);
                }, Fail);
            }
            Thread.Sleep(1);
        }
        var delays = players.SelectMany(player => player.Delays).Order().ToList();
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
            $"{delays[delays.Count / 2]:0.0} {delays[delays.Count * 99 / 100]:0.0} {refereed.Count == rooms.Length}"));
        return 0;
    }

    private static void Fail(ServiceError error) => throw new InvalidOperationException(error.Report);
}
