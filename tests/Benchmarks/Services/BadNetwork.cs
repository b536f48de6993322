using System.Diagnostics;
using Thornmaw.Server;
using Thornmaw.Services;

namespace Thornmaw.Benchmarks.Services;

/// <summary>Plays two minutes over a bad network and prints how far the players had to predict ahead.</summary>
internal static class BadNetwork
{
    public static async Task<int> Run(string[] args)
    {
        var length = TimeSpan.FromSeconds(args.Length > 0 ? int.Parse(args[0]) : 120);
        var data = Directory.CreateTempSubdirectory("thornmaw-network-");
        await using var server = await GameServer.Start(new ServerOptions { Port = 0, DataFolder = data.FullName, IsPlain = true });
        var players = new List<(ServiceClient Client, LossyLine Line)>();
        for (var i = 0; i < 2; i++)
        {
            var client = new ServiceClient(ServerRoute.OverNetwork(new Uri($"ws://127.0.0.1:{server.Port}"), null));
            client.Accounts.SignIn(new() { Credential = $"a player far away, number {i}", CreateAccount = true },
                _ => { }, error => throw new InvalidOperationException(error.Report));
            client.Relay.Connect();
            client.Relay.JoinOrCreateRoom("far away", new RoomOptions());
            await RelayLoad.Until([client], one => one.Relay.InRoom);
            var line = new LossyLine(client.Relay.DatagramPort, TimeSpan.FromMilliseconds(45), TimeSpan.FromMilliseconds(10), 0.05);
            client.Relay.DatagramDetour = line.Port;
            players.Add((client, line));
        }
        var clients = players.ConvertAll(player => player.Client);
        clients[0].Relay.StartMatch([1, 2, 0, 0, 0, 0], null);
        await RelayLoad.Until(clients, client => client.Relay.Match is not null);

        var games = clients.ConvertAll(client => new LoadPlayer(client.Relay));
        var (worst, window, clock) = (0, games[0].Session.RollbackWindow, Stopwatch.StartNew());
        while (clock.Elapsed < length)
        {
            foreach (var client in clients)
                client.Dispatch();
            foreach (var game in games)
            {
                game.Update(isWarm: clock.Elapsed > TimeSpan.FromSeconds(2));
                worst = Math.Max(worst, game.Session.FramePredicted.Number - game.Session.FrameVerified.Number);
            }
            await Task.Delay(4);
        }
        foreach (var (_, line) in players)
            line.Dispose();
        var delays = games.SelectMany(game => game.Delays).Order().ToList();
        Console.WriteLine(
            $"{clock.Elapsed.TotalSeconds:0} s at {delays[delays.Count / 2]:0} ms round trip with 5 % loss: "
            + $"{games[0].Session.FrameVerified.Number} ticks decided, at most {worst} of {window} guessed ahead");
        return worst < window ? 0 : 1;
    }
}
