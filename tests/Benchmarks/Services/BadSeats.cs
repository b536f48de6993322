using System.Diagnostics;
using System.Net;
using System.Net.NetworkInformation;
using System.Net.Security;
using System.Net.Sockets;
using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Benchmarks.Services;

/// <summary>
/// Plays one match over encrypted lines to its end, with two honest players, one of whom is cut off for minutes, and four guests who want
/// to win without playing, or weigh on the others. Prints what each is paid and costs the host, and what the honest ones notice.
/// </summary>
internal static class BadSeats
{
    private const int IdleLines = 2000;
    private const double CalmSeconds = 30;
    private const double AwayFrom = 60;
    private const double DelayLimit = 25;
    private const double HeardLimit = 10;
    private const int ShoutBytes = 8000;
    private const int ShoutsPerSecond = 30;
    private const double CatchUpLimit = 5;
    private const double KilobitsLimit = 1000;
    private static readonly TimeSpan LongestMatch = TimeSpan.FromMinutes(20);

    // The seats.
    private const int Player = 0;
    private const int Returner = 1;
    private const int Shouter = 2;
    private const int Idler = 3;
    private const int Latecomer = 4;
    private const int Deaf = 5;

    private static readonly string[] Manners =
    [
        "plays",
        "plays, but is cut off for minutes",
        "shouts, and does nothing else",
        "moves the mouse and leans on a key",
        "sends each input late",
        "confirms nothing, and turns on the spot",
    ];

    public static async Task<int> Run(string[] args)
    {
        var away = args.Length > 0 ? int.Parse(args[0]) : 150;
        var data = Directory.CreateTempSubdirectory("thornmaw-seats-");
        using var server = Attack.Start("attack", "server", data.FullName, "encrypted");
        var (port, fingerprint) = (await server.StandardOutput.ReadLineAsync(), await server.StandardOutput.ReadLineAsync());
        var route = ServerRoute.OverNetwork(new Uri($"wss://localhost:{port}"), fingerprint);
        var isGood = await OpenIdleLines(int.Parse(port!), server);

        var clients = await Searcher.StartMatches([.. Manners.Select(_ => new Searcher(route, "here"))]);
        var room = clients[Player].Relay.CurrentRoom!.Name;
        var players = clients.ConvertAll(client => new LoadPlayer(client.Relay, Input.WireSize, new Hand().Write));
        var (clock, lags, isOver, asked) = (Stopwatch.StartNew(), new List<(double Time, double Milliseconds)>(), false, TimeSpan.Zero);
        var (received, lateAt, shouted, heard, isAway, hasBeenAway) = (new long[players.Count], 0.0, 0, 0L, false, false);
        clients[Player].Relay.EventReceived += (_, _, _) => heard += ShoutBytes;
        while (!isOver && clock.Elapsed < LongestMatch)
        {
            var time = clock.Elapsed.TotalSeconds;
            for (var seat = 0; seat < clients.Count; seat++)
            {
                clients[seat].Dispatch();
                if (time < CalmSeconds || seat is Player or Idler or Deaf || seat == Returner && !isAway || seat == Latecomer && time > lateAt)
                    players[seat].Update(isWarm: true);
            }
            if (time > CalmSeconds && !players[Deaf].IsDeaf)
                BeginAttacks();
            lateAt = time > lateAt ? time + 0.9 : lateAt;
            for (; shouted < (time - CalmSeconds) * ShoutsPerSecond; shouted++)
                clients[Shouter].Relay.RaiseEvent(1, new byte[ShoutBytes]);
            await ComeAndGo(time);
            lags.Add((time, time * 1000 - players[Player].Session.FrameVerified.Number * 1000 / 60.0));
            if (clock.Elapsed - asked > TimeSpan.FromSeconds(10))
            {
                asked = clock.Elapsed;
                clients[Player].Accounts.RunScript("PostGameUpdatePlayerRank", null, result => isOver = result.Error is null, _ => { });
            }
            Thread.Sleep(1);
        }

        Console.WriteLine($"the match took {clock.Elapsed.TotalMinutes:0.0} minutes");
        for (var seat = 0; seat < clients.Count; seat++)
        {
            var (isPaid, answer) = await Ask(clients[seat], "ParseEndGameStatsAndRewardSingle");
            var kilobits = (players[seat].ReceivedBytes - received[seat]) * 8 / 1000.0 / (clock.Elapsed.TotalSeconds - CalmSeconds);
            isGood &= isPaid == (seat is Player or Returner) && kilobits < KilobitsLimit;
            Console.WriteLine($"{Manners[seat]}: {(isPaid ? "paid" : "not paid")}, sent {kilobits:0} kbit/s; {answer}");
        }
        var delay = Delay(CalmSeconds + 15, double.MaxValue) - Delay(5, CalmSeconds);
        var perSecond = heard / 1000.0 / (clock.Elapsed.TotalSeconds - CalmSeconds);
        Console.WriteLine($"the first player saw each tick {delay:0} ms later than in the first seconds, was told {perSecond:0.0} kB a second of shouts, "
            + $"and {(clients[Player].Relay.InRoom ? "never lost the line" : "was thrown out")}; the server has {MemoryOf(server)} MB");
        isGood &= isOver && delay < DelayLimit && perSecond < HeardLimit && clients[Player].Relay.InRoom;
        server.StandardInput.Close();
        await server.WaitForExitAsync();
        data.Delete(recursive: true);
        return isGood ? 0 : 1;

        void BeginAttacks()
        {
            players[Idler].Hand = WriteIdle(_ => new() { TapPing = true, Movement = new(1, 0) });
            players[Latecomer].Hand = WriteIdle(_ => default);
            players[Deaf].Hand = WriteIdle(tick => new() { Movement = new(tick % 2 * 2 - 1, 0) });
            players[Deaf].IsDeaf = true;
            for (var seat = 0; seat < received.Length; seat++)
                received[seat] = players[seat].ReceivedBytes;
        }

        async Task ComeAndGo(double time)
        {
            if (!hasBeenAway && time > AwayFrom)
            {
                (isAway, hasBeenAway) = (true, true);
                clients[Returner].CutLine();
            }
            if (!isAway || time < AwayFrom + away)
                return;
            await RelayLoad.Until([clients[Returner]], client => client.Relay.IsConnected || client.Relay.Reconnect());
            clients[Returner].Relay.JoinRoomFailed += (_, reason) => throw new InvalidOperationException(reason);
            clients[Returner].Relay.RejoinRoom(room);
            await RelayLoad.Until([clients[Returner]], client => client.Relay.Match is not null);
            (isAway, players[Returner], received[Returner]) = (false, new LoadPlayer(clients[Returner].Relay, Input.WireSize, new Hand().Write), 0);
            var back = Stopwatch.StartNew();
            while (players[Returner].Session.FrameVerified.Number < players[Player].Session.FrameVerified.Number - 30)
            {
                players[Player].Update(isWarm: true);
                players[Returner].Update(isWarm: true);
                Thread.Sleep(1);
            }
            Console.WriteLine($"back after {away} s, a player has caught up in {back.Elapsed.TotalSeconds:0.0} s");
            isGood &= back.Elapsed.TotalSeconds < CatchUpLimit;
        }

        double Delay(double from, double to) => lags.Where(lag => lag.Time > from && lag.Time < to).Select(lag => lag.Milliseconds).DefaultIfEmpty().Average();
    }

    private static Action<byte[]> WriteIdle(Func<int, Input> hand)
    {
        var ticks = 0;
        return input => Input.Write(input, hand(ticks++));
    }

    private static async Task<(bool IsDone, string Answer)> Ask(ServiceClient client, string script)
    {
        (bool, string)? answer = null;
        client.Accounts.RunScript(script, null,
            result => answer = (result.Error is null, result.Error?.Message ?? $"{result.FunctionResult}"), error => answer = (false, error.Message));
        await RelayLoad.Until([client], _ => answer is not null);
        return answer!.Value;
    }

    /// <summary>Lines from the machine itself have no limit, so these come through its address in the local network.</summary>
    private static async Task<bool> OpenIdleLines(int port, Process server)
    {
        var own = NetworkInterface.GetAllNetworkInterfaces().SelectMany(card => card.GetIPProperties().UnicastAddresses).Select(entry => entry.Address)
            .FirstOrDefault(address => address.AddressFamily == AddressFamily.InterNetwork && !IPAddress.IsLoopback(address));
        if (own is null)
            return true;
        var (before, open) = (MemoryOf(server), new List<TcpClient>());
        for (var number = 0; number < IdleLines; number++)
        {
            var line = new TcpClient();
            try
            {
                await line.ConnectAsync(own, port);
                var encrypted = new SslStream(line.GetStream(), false, (_, _, _, _) => true);
                await encrypted.AuthenticateAsClientAsync("localhost");
                open.Add(line);
            }
            catch (Exception refused) when (refused is IOException or SocketException)
            {
                line.Dispose();
            }
        }
        var left = open.Count(line => !line.Client.Poll(0, SelectMode.SelectRead) || line.Available > 0);
        Console.WriteLine($"{IdleLines} idle lines from one address: {left} are open, for {MemoryOf(server) - before} MB");
        open.ForEach(line => line.Dispose());
        return left <= Limits.LinesPerAddress;
    }

    private static long MemoryOf(Process server)
    {
        server.Refresh();
        return server.WorkingSet64 >> 20;
    }
}
