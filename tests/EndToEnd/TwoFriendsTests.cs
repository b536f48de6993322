using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text.RegularExpressions;
using Thornmaw.Client;
using Thornmaw.Client.Tests;
using Thornmaw.Engine;
using Thornmaw.Services;
using Xunit;

namespace Thornmaw.EndToEnd;

/// <summary>
/// Two whole games and the server program, each in a process of its own, over TLS and datagrams. No clock can be driven
/// across processes, so this is played in real time, on a server whose bases crumble after a minute. Both accounts are new.
/// </summary>
public sealed class TwoFriendsTests : OnlineGame
{
    private const float PatienceSeconds = 150;

    private readonly ServerProcess _host;
    private Process? _otherGame;

    public TwoFriendsTests()
    {
        var program = Path.Combine(Folder, "program");
        ServerProcess.Install(program);
        foreach (var structure in new[] { "shield-generator.json", "gate.json", "nexus.json" })
            Edit(structure, "\"MaxHealth\": \\d+, \"Armor\": \\d+(, \"HealthRegenRate\": \\d+)?",
                "\"MaxHealth\": 1100, \"Armor\": 0, \"HealthRegenRate\": -6000");
        _host = new(Path.Combine(Folder, "host"), programFolder: program);

        void Edit(string file, string pattern, string replacement)
        {
            var path = Directory.GetFiles(Path.Combine(program, "assets"), file, SearchOption.AllDirectories).Single();
            Assert.Matches(pattern, File.ReadAllText(path));
            File.WriteAllText(path, Regex.Replace(File.ReadAllText(path), pattern, replacement));
        }
    }

    private string Address => $"localhost:{_host.Port}";

    public override void Dispose()
    {
        _otherGame?.Kill();
        _otherGame?.WaitForExit();
        _host.Dispose();
        base.Dispose();
    }

    [Fact]
    public void TheyBefriendMeetInAMatchOneDropsAndRejoinsAndBothAreRewarded()
    {
        var ann = StartAs("ann");
        var ben = StartAs("ben");
        Befriend(ann.Name);
        StartAs("ann");
        Befriend(ben.Name);

        var benSays = LetPlay("ben");
        Until(() => benSays.Contains("On the way into a match"), PatienceSeconds);
        Click("Next/Battle");
        WaitUntilPlayBegins();
        Assert.Equal(2, LockstepGame.RuntimeConfig!.aiPlayers!.Count(static seat => seat is { actorID: > 0 }));
        var (seed, team) = (LockstepGame.RuntimeConfig.Seed, ViewHelper.localTeam);

        StartAs("ann");
        Click("Rejoin screen/Rejoin");
        WaitUntilPlayBegins();
        Assert.Equal((seed, team), (LockstepGame.RuntimeConfig!.Seed, ViewHelper.localTeam));
        WaitForTheEnd(PatienceSeconds);
        WaitForTheReport();
        Click("Page/Continue");
        Until(static () => Find("Next/Battle") is not null, PatienceSeconds);
        var annsMatch = AssertRewarded(ann.Gold);

        WaitFor(() => _otherGame!.HasExited, PatienceSeconds);
        Assert.True(_otherGame!.ExitCode == 0, string.Join('\n', benSays));
        StartAs("ben");
        var bensMatch = AssertRewarded(ben.Gold);
        Assert.Equal(Json.Write(annsMatch.RedStats.Concat(annsMatch.BlueStats)), Json.Write(bensMatch.RedStats.Concat(bensMatch.BlueStats)));
    }

    private static void Befriend(string name)
    {
        Click("Navigation/Friends");
        Click("Main/Add");
        Frames(10);
        Devices.Type(name);
        Frames(2);
        Tap(Key.Return);
        Until(static () => Find("Friends/Items/Player") is not null, PatienceSeconds);
        GoHome();
    }

    private static Services.Match AssertRewarded(int goldBefore)
    {
        Assert.Equal(1, Account.GamesPlayed);
        Assert.True(Account.BalanceOf("GO") > goldBefore, "The match has paid no gold.");
        return Assert.Single(Account.MatchHistory!);
    }

    private (string Name, int Gold) StartAs(string player)
    {
        BootOn(Address, _host.Fingerprint, player);
        Until(static () => Find("Next/Battle") is not null, PatienceSeconds);
        Get<GamePlayConfig>().LoadsLand = false;
        return (Account.DisplayName, Account.BalanceOf("GO"));
    }

    /// <summary>Starts a second game on the player's folder, which presses Battle and plays one match.</summary>
    /// <returns>The lines that it prints, as they come.</returns>
    private ConcurrentQueue<string> LetPlay(string player)
    {
        var lines = new ConcurrentQueue<string>();
        string[] arguments = ["guest", Path.Combine(Folder, player), Address, _host.Fingerprint!];
        var program = Path.Combine(AppContext.BaseDirectory, "Thornmaw.Arena");
        _otherGame = Process.Start(new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true })!;
        _otherGame.OutputDataReceived += (_, line) => lines.Enqueue(line.Data ?? "");
        _otherGame.BeginOutputReadLine();
        return lines;
    }
}
