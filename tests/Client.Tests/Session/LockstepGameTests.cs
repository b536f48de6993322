using Corvane.Bloomet.Context;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Vexil.extensions.context;
using Xunit;

namespace Thornmaw.Client.Tests;

public sealed unsafe class LockstepGameTests
{
    [Fact]
    public void ALocalMatchRunsWithTheLoopAndASecondOneStartsClean()
    {
        using var table = new MatchTable();
        for (var match = 0; match < 2; match++)
        {
            var hand = new SceneObject("Hand").AddComponent<FirmHand>();
            LockstepRunner.StartGame(table.Arena.Config, settings: table.Settings);
            Assert.False(LockstepGame.Running);
            table.Run(1);
            Assert.Equal(0, LockstepGame.Frame!.Number);
            table.Run(100);

            var frame = LockstepGame.Frame;
            Assert.Equal(96, frame.Number);
            Assert.Equal((95, 96, 96), (LockstepGame.FramePredictedPrevious!.Number, LockstepGame.FrameVerified!.Number, hand.Polls));
            Assert.Equal(0.0, LockstepGame.FrameInterpolationFactor, 0.05);
            Assert.True(frame.GetPlayerInput(0)->Ability0.IsDown && frame.GetPlayerInput(0)->Movement.X == 1);
            Assert.True(LockstepGame.IsLocalPlayer(0) && !LockstepGame.IsLocalPlayer(PlayerRef.None));
            Assert.Same(table.Client.Relay.LocalPlayer, LockstepGame.LockstepPlayerToRelayPlayer!(0));
            Assert.Equal("already exists", Assert.Throws<InvalidOperationException>(
                () => LockstepRunner.StartGame(table.Arena.Config)).Message[15..29]);

            LockstepRunner.Current!.Shutdown();
            table.Run(1);
            Assert.False(LockstepGame.Running);
            Assert.True(LockstepGame.RuntimeConfig == null && LockstepGame.LocalPlayers == null && LockstepRunner.Current == null);
            hand.SceneObject.Destroy();
        }
        Assert.Equal(["SessionLocalPlayerIndices", "SessionLocalPlayerIndices"], table.Notes.Written.Select(note => note.Name));
    }

    [Fact]
    public void ViewsOfAMatchWaitUntilItHasLeftItsSetup()
    {
        using var table = new MatchTable();
        var plugin = new SceneObject("Context").AddComponent<BrakkaLockstepContext>();
        var started = new StandardContext(plugin, ContextStartupFlags.MANUAL_MAPPING | ContextStartupFlags.MANUAL_LAUNCH, [plugin]).Start();
        LockstepRunner.StartGame(table.Arena.Config, settings: table.Settings);
        table.Run(2);
        Assert.True(started.IsPending && LockstepGame.Frame!.Global->GameController.State == GameState.Setup);
        for (var i = 0; i < 2000 && started.IsPending; i++)
            table.Run(1);
        Assert.NotEqual(GameState.Setup, LockstepGame.Frame!.Global->GameController.State);
        LockstepRunner.Current!.Shutdown();
        table.Run(1);
    }

    [Theory]
    [InlineData(false, null, "Not connected to relay")]
    [InlineData(true, null, "Can't start networked game when not in a room")]
    [InlineData(true, 3, "Less RuntimePlayer instances provided on RuntimeConfig than MaxPlayers set on room")]
    public void ANetworkMatchThatCannotStartLeavesNothingBehind(bool connected, int? places, string message)
    {
        using var table = new MatchTable(2, GameMode.Multiplayer);
        if (connected)
            table.GoOnline(places);
        var error = Assert.Throws<InvalidOperationException>(() => LockstepRunner.StartGame(table.Arena.Config));
        Assert.Equal(message, error.Message);
        Assert.True(LockstepRunner.Current == null && LockstepGame.RuntimeConfig == null);
    }

    [Fact]
    public void ANetworkMatchRunsWithWhatTheMasterPublished()
    {
        using var table = new MatchTable(1, GameMode.Multiplayer);
        var hand = new SceneObject("Hand").AddComponent<FirmHand>();
        table.GoOnline(places: 1);
        LockstepRunner.StartGame(table.Arena.Config);
        // On a busy machine some ticks close before the input is there, or before it was asked for.
        table.Until(() => hand.Polls >= 30 && LockstepGame.FrameVerified is { Number: > 30 } frame && frame.GetPlayerInput(0)->Movement.X == 1);
        Assert.NotSame(table.Arena.Config, LockstepGame.RuntimeConfig);
        var published = PublishedConfiguration.Read(table.Client.Relay.Match!.Configuration, table.Arena.Config);
        Assert.Equal(published.GetHashCode(), LockstepGame.RuntimeConfig!.GetHashCode());
        Assert.True(LockstepGame.IsLocalPlayer(0));
        Assert.Same(table.Client.Relay.LocalPlayer, LockstepGame.LockstepPlayerToRelayPlayer!(0));
        Assert.Equal(0, (int)LockstepGame.RelayPlayerToLockstepPlayer!(table.Client.Relay.LocalPlayer));
        Assert.InRange(hand.Polls, 30, LockstepGame.FramePredicted!.Number + 30);
    }

    [Fact]
    public void EachEventIsHeardOnceHoweverOftenItsTickIsSimulated()
    {
        using var table = new MatchTable();
        LockstepRunner.StartGame(table.Arena.Config, settings: table.Settings);
        table.Run(1);
        var game = new LockstepGame(table.Arena.Config, table.Settings);
        var frame = table.Arena.CreateFrame();
        var heard = new List<string>();
        EventOnNextUIDescription.OnRaised = raised =>
        {
            Assert.Same(frame, LockstepGame.Frame);
            heard.Add($"{raised.index}");
            if (raised.index == 3)
                throw new InvalidOperationException("deaf");
        };
        EventOnGameStart.OnRaised = _ => heard.Add("start");
        try
        {
            Assert.Equal("3 2 1", Tick(10, verified: false));
            Assert.Equal("", Tick(10, verified: false));
            Assert.Equal("3 2 1", Tick(11, verified: false));
            Assert.Equal("start", Tick(10, verified: true));
            Assert.Equal("start 3 2 1", Tick(12, verified: true));
            Assert.Equal(3, table.Logged.Count(text => text == "## Event Callback Threw Exception ##"));
        }
        finally
        {
            EventOnNextUIDescription.OnRaised = null;
            EventOnGameStart.OnRaised = null;
        }

        string Tick(int number, bool verified)
        {
            (frame.Number, frame.IsVerified) = (number, verified);
            frame.Events.OnNextUIDescription(1);
            frame.Events.OnNextUIDescription(2);
            frame.Events.OnNextUIDescription(2);
            frame.Events.OnNextUIDescription(3);
            frame.Events.OnGameStart();
            game.OnSimulateFinished(frame);
            frame.ReleaseEvents();
            var all = string.Join(" ", heard);
            heard.Clear();
            return all;
        }
    }

    [Fact]
    public void LeavingTheMatchInsideAnEventEndsItAtOnce()
    {
        using var table = new MatchTable();
        table.Arena.Config.SkipIntro = false;
        EventOnGameIntro.OnRaised = _ => LockstepRunner.Current!.Shutdown();
        try
        {
            LockstepRunner.StartGame(table.Arena.Config, settings: table.Settings);
            table.Run(600);
        }
        finally
        {
            EventOnGameIntro.OnRaised = null;
        }
        Assert.True(LockstepRunner.Current == null && !LockstepGame.Running);
    }

    [Fact]
    public void FaultsOfTheHandAndForeignBytesBecomeEmptyInput()
    {
        using var table = new MatchTable(2);
        var hand = new SceneObject("Hand").AddComponent<FirmHand>();
        hand.IsBroken = true;
        LockstepRunner.StartGame(table.Arena.Config, settings: table.Settings);
        table.Run(3);
        Assert.Contains("## Input Code Threw Exception ##", table.Logged);
        Assert.False(LockstepGame.Frame!.GetPlayerInput(0)->Ability0.IsDown);

        var game = new LockstepGame(table.Arena.Config, table.Settings);
        var frame = table.Arena.CreateFrame();
        frame.Number = 1;
        frame.Inputs.Set(1, [1, 2, 3], InputFlags.None);
        game.OnSimulate(frame);
        Assert.Contains("Received invalid input data from player 1, could not deserialize.", table.Logged);
    }

    [Fact]
    public void ASystemThatFailsDoesNotStopTheMatch()
    {
        using var table = new MatchTable(hero: new UnbornHero());
        LockstepRunner.StartGame(table.Arena.Config, settings: table.Settings);
        table.Run(100);
        Assert.Contains("## Simulation Code Threw Exception ##", table.Logged);
        // The set-up must not be tried again, since it would create everybody a second time.
        Assert.Single(table.Logged, text => text.Contains("never born"));
        Assert.Equal(95, LockstepGame.Frame!.Number);
    }

    [Fact]
    public void TwoMachinesThatPartWriteReportsWhoseLinesNameTheDifference()
    {
        using var table = new MatchTable(2, GameMode.Multiplayer);
        var dump = new SceneObject("Dump").AddComponent<LockstepChecksumDump>();
        var config = table.Arena.Config;
        var network = new MemoryNetwork(config.GetActors(), new() { Time = table.Time }, new(TimeSpan.FromMilliseconds(50), default, 5, true));
        var sessions = new Session[2];
        for (var i = 0; i < 2; i++)
        {
            sessions[i] = new(
                table.Settings.Session, new LockstepGame(config, table.Settings), network.Connect(i + 1),
                new() { Actors = config.GetActors(), LocalActor = i + 1 });
        }
        Run(120);
        Assert.DoesNotContain(table.Logged, text => text.StartsWith("Desync", StringComparison.Ordinal));

        ((Frame)sessions[1].FrameVerified).Global->GameController.GameTimer += FP.FromRaw(1);
        Run(80);
        var reports = table.Logged.Where(text => text.StartsWith("Desync at tick ", StringComparison.Ordinal)).ToArray();
        Assert.Equal((2, 2u), (reports.Length, dump.desyncNum));
        Assert.Contains("index: 1, player: 1, checksum: ", reports[0]);
        var (first, second) = (reports[0].Split('\n'), reports[1].Split('\n'));
        var differing = Assert.Single(first.Except(second));
        Assert.StartsWith("GameController.GameTimer = ", differing);
        Assert.Equal(2, table.Notes.Written.Count(note => note.Name == "PlayerDesync" && note.Body["frameNumber"] is int));
        // No runner owns these two: what they left in the shared state would be the next test's.
        foreach (var session in sessions)
            session.Destroy();

        void Run(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                foreach (var session in sessions)
                    session.Update();
                network.Update();
                table.Time.Pass(TimeSpan.FromMilliseconds(15));
            }
        }
    }

    [Fact]
    public void AListenerThatFailsOnASlowLinkIsLogged()
    {
        using var table = new MatchTable(1, GameMode.Multiplayer);
        var config = table.Arena.Config;
        var network = new MemoryNetwork(config.GetActors(), new() { Time = table.Time }, new(TimeSpan.FromMilliseconds(50), default, 0, false));
        var session = new Session(
            table.Settings.Session, new LockstepGame(config, table.Settings), network.Connect(1), new() { Actors = config.GetActors(), LocalActor = 1 });
        EventOnGameStart.OnRaised = _ => throw new InvalidOperationException("deaf");
        for (var i = 0; i < 60; i++)
        {
            session.Update();
            network.Update();
            table.Time.Pass(TimeSpan.FromMilliseconds(15));
        }
        session.Destroy();
        Assert.Single(table.Logged, "## Event Callback Threw Exception ##");
    }

    [Fact]
    public void AnUpgradeIsNeverGuessedToBePressedAgain()
    {
        using var table = new MatchTable();
        var hand = new SceneObject("Hand").AddComponent<FirmHand>();
        var game = new LockstepGame(table.Arena.Config, table.Settings);
        game.OnLocalInput(0, out var walking);
        hand.Upgrades = true;
        game.OnLocalInput(0, out var upgrading);
        Assert.Equal((InputFlags.Repeatable, InputFlags.None), (walking, upgrading));
    }

    private sealed class UnbornHero : HeroData
    {
        public override Character* CreateCharacter(Frame frame, Team team) => throw new InvalidOperationException("never born");
    }
}
