using Xunit;

namespace Thornmaw.Services.Tests;

/// <summary>What one member of a room can and can't do to the others.</summary>
public sealed class RoomTests(ITestOutputHelper output) : IDisposable
{
    private readonly DrivenServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public void AMasterWhoComesBackFindsItsSuccessorInOffice()
    {
        var (first, second) = (_server.Join().Enter("room"), _server.Join().Enter("room"));
        first.Client.CutLine();
        _server.Until(() => second.Relay.IsMasterClient && first.Relay.Reconnect());
        first.Relay.RejoinRoom("room");
        _server.Until(() => first.Relay.InRoom);
        Assert.Equal((1, false, true), (first.Relay.LocalPlayer.ActorNumber, first.Relay.IsMasterClient, second.Relay.IsMasterClient));
        Assert.Null(second.Try(new StartMatch([1, 2], null)));
    }

    [Fact]
    public void ARoomWaitsForPlayersWhoAllDropOutAtOnceButNotForOneWhoWasAlone()
    {
        var (ann, ben, hermit) = (_server.Join().Enter("room"), _server.Join().Enter("room"), _server.Join().Enter("hermitage"));
        Player[] everybody = [ann, ben, hermit];
        foreach (var player in everybody)
            player.Client.CutLine();
        _server.Until(() => Array.TrueForAll(everybody, static player => player.Relay.Reconnect()));
        Assert.Equal(RelayError.NotFound, hermit.Try(new RejoinRoom("hermitage"))?.Code);
        ben.Relay.RejoinRoom("room");
        _server.Until(() => ben.Relay.InRoom);
        Assert.Equal((2, true), (ben.Relay.LocalPlayer.ActorNumber, ben.Relay.IsMasterClient));

        ben.Client.CutLine();
        _server.Step();
        _server.Step(121);
        Assert.Equal(RelayError.NotFound, ann.Try(new RejoinRoom("room"))?.Code);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void OfTwoWindowsOnOneAccountTheOneThatThePlayerTookTheSeatInKeepsIt(bool hasTheFirstFallenAsleep)
    {
        var secret = "the secret of both windows";
        var (first, second) = (_server.Join(secret).Enter("room"), _server.Join(secret));
        _server.Join().Enter("room");
        if (hasTheFirstFallenAsleep)
            first.Client.CutLine();
        foreach (var (taking, other) in new[] { (second, first), (first, second), (second, first) })
        {
            _server.Step();
            _server.Until(() => taking.Relay.Reconnect());
            Assert.Null(taking.Try(new RejoinRoom("room")));
            Assert.Equal(RelayError.NoSeatToRejoin, ComesBackByItself(other));
            taking.Client.CutLine();
            Assert.Null(ComesBackByItself(taking));
        }

        int? ComesBackByItself(Player player)
        {
            _server.Step();
            _server.Until(() => player.Relay.Reconnect());
            return player.Try(new RejoinRoom("room", IsByItself: true))?.Code;
        }
    }

    /// <summary>As when a laptop changes its network.</summary>
    [Fact]
    public void AGameComesBackByItselfWhileTheServerStillTakesItsOldLineForALiveOne()
    {
        var player = _server.Join().Enter("room");
        _server.Join().Enter("room");
        var oldLine = _server.Core!.Visitors.Single(visitor => visitor.AccountId == player.Id);
        player.Client.CutLine();
        oldLine.HasHungUp = false;
        _server.Until(() => player.Relay.Reconnect());
        Assert.Null(player.Try(new RejoinRoom("room", IsByItself: true)));
    }

    /// <summary>Also while the match still loads.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AMatchThatGoesOnKeepsEverySeatAndOneThatAllHaveLeftItsTwoMinutes(bool isLastOneGoneForGood)
    {
        var (ann, ben) = (_server.Join().Enter("room"), _server.Join().Enter("room"));
        Cut(ben);
        Assert.True(FindsSeat(ben));
        Rejoin(ben);
        Assert.Null(ann.Try(new StartMatch([1, 2], null)));
        Cut(ben);
        _server.Step(600);
        Assert.True(FindsSeat(ben));
        Rejoin(ben);

        Cut(ben);
        _server.Step(600);
        if (isLastOneGoneForGood)
            ann.Leave();
        else
            Cut(ann);
        _server.Step(118);
        Assert.Equal((!isLastOneGoneForGood, true), (FindsSeat(ann), FindsSeat(ben)));
        _server.Step(2);
        Assert.Equal((false, false), (FindsSeat(ann), FindsSeat(ben)));

        void Cut(Player player)
        {
            player.Client.CutLine();
            _server.Until(() => player.Relay.Reconnect());
        }

        void Rejoin(Player player)
        {
            player.Relay.RejoinRoom("room");
            _server.Until(() => player.Relay.InRoom);
        }

        bool FindsSeat(Player player)
        {
            bool? answer = null;
            player.Relay.FindSeat("room", isKept => answer = isKept, error => Assert.Fail(error.Message));
            _server.Until(() => answer is not null);
            return answer!.Value;
        }
    }

    [Fact]
    public void AWatcherWhoOpenedTheRoomGivesWayToTheFirstPlayer()
    {
        var (watcher, player) = (_server.Join().Enter("room", new() { ["Spectator"] = true }), _server.Join().Enter("room"));
        Assert.Equal((false, true), (watcher.Relay.IsMasterClient, player.Relay.IsMasterClient));
    }

    [Fact]
    public void ARefusedRequestLeavesTheRoomAsItWas()
    {
        var (master, guest) = (_server.Join().Enter("room"), _server.Join().Enter("room"));
        var large = new string('x', Limits.PropertiesBytes * 2 / 3);
        foreach (var key in (string[])["first", "second"])
        {
            master.Relay.CurrentRoom!.SetCustomProperties(new() { [key] = large });
            master.Relay.SetPlayerProperties(new() { [key] = large });
        }
        master.Relay.CurrentRoom!.SetCustomProperties(new() { ["Seed"] = 7 });
        guest.Relay.CurrentRoom!.SetCustomProperties(new() { ["Seed"] = 8, ["Map"] = "mine" });
        guest.Relay.CurrentRoom.SetAccess(isOpen: false, isVisible: false);

        var stranger = _server.Join();
        Assert.NotNull(stranger.Try(new EnterRoom("haunted", true, "", new(), [], "", new() { ["bad"] = 1L })));
        Assert.NotNull(stranger.Try(new EnterRoom("room", true, "", null, [], "", new() { ["a"] = large, ["b"] = large })));
        Assert.Equal(RelayError.NotFound, stranger.Try(new EnterRoom("haunted", true, "", null, [], "", []))?.Code);
        foreach (var player in (Player[])[master, guest, stranger.Enter("room")])
        {
            var room = player.Relay.CurrentRoom!;
            Assert.Equal(["Seed", "first"], room.CustomProperties.Keys.Order(StringComparer.Ordinal));
            Assert.Equal((7, true, 3), (room.CustomProperties["Seed"], room.IsOpen, room.Players.Count));
        }
        Assert.Equal(["first"], stranger.Relay.MasterClient!.CustomProperties.Keys);
    }

    [Fact]
    public void NobodyIsInTwoRoomsAndASeatWaitsOnlyItsTime()
    {
        var (stayer, leaver) = (_server.Join().Enter("old"), _server.Join("the secret of one who leaves").Enter("old"));
        leaver.Quit();
        Assert.Equal(RelayError.NotInRoom, _server.Join("the secret of one who leaves").Enter("new").Try(new RejoinRoom("old"))?.Code);
        Assert.Equal(2, stayer.Relay.CurrentRoom!.Players.Count);
        _server.Step(120);
        Assert.Single(stayer.Relay.CurrentRoom.Players);
    }

    [Fact]
    public void ARoomCanBeEnteredWhileTheOneBeforeIsBeingLeft()
    {
        var player = _server.Join().Enter("old");
        player.Relay.LeaveRoom();
        player.Relay.JoinOrCreateRoom("new", new());
        _server.Until(() => player.Relay.IsConnectedAndReady);
        Assert.Equal("new", player.Relay.CurrentRoom?.Name);
    }

    [Fact]
    public void NothingThatAMemberSendsCutsTheOthersOff()
    {
        var (honest, hog) = (_server.Join().Enter("room"), _server.Join().Enter("room"));
        Assert.Equal(RelayError.TooMuch, hog.Try(new RaiseEvent(1, new byte[Limits.MessageBytes - 100], true, true))?.Code);
        Assert.NotNull(_server.Join().Try(new EnterRoom("other", true, new string('x', 140_000), new(), [], "", [])));
        ServiceError? refusal = null;
        hog.Client.Request(nameof(CallMethod), new Dictionary<string, object?> { ["Target"] = 5, ["Method"] = "Fall" }, failed: error => refusal = error);
        _server.Until(() => refusal is not null);
        object? deep = 1;
        for (var depth = 1; depth < Limits.ValueDepth; depth++)
            deep = new List<object?> { deep };
        Assert.Null(hog.Try(new RaiseEvent(0, deep, true, true)));
        for (byte code = 3; code < 200; code++)
        {
            hog.Relay.RaiseEvent(code, new byte[Limits.EventBytes - 100], cached: true);
            if (code % 100 == 0)
                _server.Step();
        }

        for (var percent = 1; percent <= 300; percent++)
            honest.Relay.RaiseEvent(1, percent, cached: true);
        honest.Relay.RaiseEvent(2, "loaded", cached: true);
        var late = _server.Join();
        var heard = new List<(int Sender, object? Content)>();
        late.Relay.EventReceived += (_, content, sender) => heard.Add((sender, content));
        late.Enter("room");
        Assert.Equal([300, "loaded"], heard.Where(raised => raised.Sender == 1).Select(raised => raised.Content));
        Assert.Equal(3, heard.Count(raised => raised.Sender == 2));
        // No client could read one list more.
        hog.Relay.RaiseEvent(1, new List<object?> { deep });
        _server.Until(() => !hog.Client.IsConnected);
        Assert.True(honest.Relay.InRoom);
    }

    /// <summary>A line of 120 kB a second breaks under more than that. The loud one comes back on a new line each second.</summary>
    [Fact]
    public void AMemberTellsTheOthersNoMoreThanTheirLinesCarry()
    {
        var (honest, listener, secret) = (_server.Join().Enter("room"), _server.Join().Enter("room"), "the secret of somebody loud");
        var (heard, delays, bytes) = (0, new List<double>(), 0L);
        listener.Relay.EventReceived += (_, content, sender) => heard = sender == 1 ? (int)content! : heard;
        listener.Relay.EventReceived += (_, content, sender) => bytes += content is byte[] noise ? noise.Length : 0;
        var start = _server.Clock.GetTimestamp();
        for (var round = 0; round < 60; round++)
        {
            var loud = _server.Join(secret).Enter("room");
            for (var sent = 0; sent < 16; sent++)
                loud.Relay.RaiseEvent(7, new byte[Limits.EventBytes - 100]);
            loud.Quit();
            for (var told = 1; told <= 2; told++)
            {
                honest.Relay.RaiseEvent(1, round * 2 + told);
                var began = _server.Clock.GetTimestamp();
                _server.Until(() => heard == round * 2 + told);
                delays.Add((_server.Clock.GetTimestamp() - began) / (double)TimeSpan.TicksPerMillisecond);
                _server.Pass(0.5);
            }
        }
        var perSecond = bytes / _server.Clock.GetElapsedTime(start).TotalSeconds;
        output.WriteLine($"{perSecond / 1000:0.0} kB a second of noise; what the game says took {delays.Max():0} ms");
        Assert.InRange(perSecond, 1, 8_000);
        Assert.InRange(delays.Max(), 0, 100);
    }

    [Fact]
    public void TheHostReadsThatAMatchIsOverOnceNobodyCanComeBack()
    {
        var (ann, ben) = (_server.Join().Enter("room"), _server.Join().Enter("room"));
        _server.Pass(1.1);
        Assert.Null(ann.Try(new StartMatch([1, 2], null)));
        ann.Relay.Match!.Inputs.Send([0]);
        var match = _server.Core!.Relay.RoomOf(_server.Core.Visitors.First())!.Match!;
        foreach (var player in (Player[])[ann, ben])
            player.Quit();
        _server.Pass(60);
        Assert.Equal(["here", "here", "begins", "left", "left"], Kinds());
        _server.Pass(70);
        Assert.Equal("over", Kinds().Last());
        // From now on the match costs the host nothing.
        var lastTick = match.LastTick;
        _server.Pass(1);
        Assert.Equal((true, lastTick), (lastTick > 0, match.LastTick));

        IEnumerable<string> Kinds() => _server.News.Select(line => ((string[])["here", "left", "begins", "over"]).First(line.Contains));
    }

    [Fact]
    public void EveryMessageOfAMatchIsASignOfLife()
    {
        var player = _server.Join().Enter("room");
        Assert.Null(player.Try(new StartMatch([1, 0, 0], null)));
        var game = new CountingGame(player.Relay.Match!, 1, _server.Clock);
        for (var look = 0; look < 12; look++)
        {
            var stamp = player.Relay.LastReceivedStamp;
            for (var frame = 0; frame < 10; frame++)
            {
                game.Update();
                _server.Step();
            }
            Assert.NotEqual(stamp, player.Relay.LastReceivedStamp);
        }
    }
}
