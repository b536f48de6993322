using Xunit;

namespace Thornmaw.Lockstep.Tests.Session;

public sealed unsafe class SessionTests(ITestOutputHelper output)
{
    private static readonly LinkQuality Bad = new(TimeSpan.FromMilliseconds(150), TimeSpan.FromMilliseconds(40), 5, true);

    [Theory]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(6)]
    public void MachinesStayEqualForTenMinutesOverBadLinks(int machines)
    {
        var match = new Match(machines, Bad);
        match.Run(TimeSpan.FromMinutes(10));

        var first = match.Games[0];
        Assert.InRange(first.Verified.Number, 35_700, 36_000);
        var common = match.Games.Min(game => game.Verified.Number);
        foreach (var game in match.Games)
        {
            Assert.Empty(game.Errors);
            Assert.Equal(game.Verified.Number, game.Certain.Count);
            for (var tick = 1; tick <= common; tick++)
                Assert.Equal((1, first.Certain[tick].Checksum), game.Certain[tick]);
            // Every press arrives once, everywhere, and hardly any is lost on the way to the server.
            Assert.Equal(first.Presses.Where(press => press.Tick <= common), game.Presses.Where(press => press.Tick <= common));
            Assert.InRange(game.Presses.Count(press => press.Seat == match.SeatOf(game)), game.PressedHere * 98 / 100, game.PressedHere);
            // Inputs are answered within the window, and not by simulating everything again and again.
            Assert.InRange(game.Session.FramePredicted.Number - game.Verified.Number, 15, 40);
            Assert.True(game.Simulated < 36_000 * 30);
        }
    }

    [Fact]
    public void OnAGoodLinkEachTickIsSimulatedOnceAndNoInputIsLost()
    {
        var match = new Match(2, default);
        match.Run(TimeSpan.FromSeconds(20));
        foreach (var game in match.Games)
        {
            Assert.InRange(game.Verified.Number, 1190, 1200);
            Assert.InRange(game.Simulated, 1190, 1300);
            Assert.InRange(game.Inputs, 1190, 1210);
            Assert.Equal(game.PressedHere, game.Presses.Count(press => press.Seat == match.SeatOf(game)), 2.0);
        }
    }

    /// <summary>The server goes on while a picture takes so long, and has decided the oldest ticks without the player.</summary>
    [Fact]
    public void NoPressIsLostInALongPicture()
    {
        var match = new Match(1, default);
        var game = match.Games[0];
        for (var picture = 0; picture < 100; picture++)
        {
            match.Run(TimeSpan.FromMilliseconds(300));
            match.Games.Clear();
            match.Run(TimeSpan.FromMilliseconds(300));
            match.Games.Add(game);
        }
        match.Run(TimeSpan.FromSeconds(1));
        Assert.Equal(game.PressedHere, game.Presses.Count, 2.0);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ADifferenceIsFoundWithinASecondAndToldOnceWithTheFrameItWasIn(bool isInEntity)
    {
        var match = new Match(3, Bad);
        match.Run(TimeSpan.FromSeconds(5));
        var from = match.Games[1].Verified.Number + 1;
        // The difference comes and goes, as when a machine only claims to differ.
        match.Games[1].Tamper = frame => *(isInEntity ? frame.Entity : &frame.State->Luck) +=
            frame.Number < from ? 0 : ((frame.Number - from) % 90) switch { 0 => 1, 45 => -1, _ => 0 };
        match.Run(TimeSpan.FromSeconds(1));
        Assert.All(match.Games, game => Assert.Single(game.Errors));
        match.Run(TimeSpan.FromSeconds(5));
        foreach (var game in match.Games)
        {
            var (error, frames) = Assert.Single(game.Errors);
            Assert.InRange(error.Tick, from, from + 30);
            Assert.Equal([error.Tick], frames);
            Assert.Equal([0, 1, 2], error.Checksums.Select(checksum => (int)checksum.Player));
            Assert.Equal(error.Checksums[0].Checksum, error.Checksums[2].Checksum);
            Assert.NotEqual(error.Checksums[0].Checksum, error.Checksums[1].Checksum);
        }
    }

    [Fact]
    public void LeaversStandStillAndWhoeverComesBackOrOnlyWatchesSeesTheSameMatch()
    {
        var match = new Match(2, Bad);
        match.Run(TimeSpan.FromSeconds(60));
        match.Network.Disconnect(2);
        match.Games.RemoveAt(1);
        match.Run(TimeSpan.FromSeconds(10));
        var left = match.Games[0].Verified.State->Pressed[1];
        match.Run(TimeSpan.FromSeconds(50));
        Assert.Equal(left, match.Games[0].Verified.State->Pressed[1]);
        Assert.Equal(match.Games[0].Verified.State->Walked[1], ((CounterFrame)match.Games[0].Session.FramePredicted).State->Walked[1]);

        var back = match.Join(2);
        var watcher = match.Join(9);
        var whole = 0;
        for (var i = 0; back.Verified.Number < match.Network.Server.LastTick - 40; i++)
        {
            match.Run(TimeSpan.FromMilliseconds(20));
            Assert.True(i < 500, "ten seconds weren't enough to catch up with two minutes");
            whole += back.Session.AccumulatedTime * 60 >= 1 ? 1 : 0;
        }
        Assert.InRange(whole, 1, 500);
        match.Run(TimeSpan.FromSeconds(10));

        Assert.True(back.Verified.State->Pressed[1] > left);
        Assert.Empty(watcher.Session.LocalPlayers);
        Assert.Equal(0, watcher.Inputs);
        Assert.Same(watcher.Session.FramePredicted.GetType(), watcher.Verified.GetType());
        Assert.Equal(watcher.Verified.Number, watcher.Session.FramePredicted.Number);
        foreach (var game in match.Games)
        {
            Assert.Empty(game.Errors);
            Assert.Equal(game.Verified.Number, game.Certain.Count);
            Assert.Equal(match.Games[0].Certain[7600], game.Certain[7600]);
        }
    }

    /// <summary>All inputs come within seconds, and then wait for a machine that needs half a minute to simulate them.</summary>
    [Fact]
    public void WhoComesLateAndIsSlowSeesTheSameMatch()
    {
        var match = new Match(6, default);
        match.Run(TimeSpan.FromMinutes(5));
        var late = match.Join(9);
        late.Tamper = _ => match.Sleep(TimeSpan.FromMilliseconds(2));
        while (late.Verified.Number < 17_000)
            match.Run(TimeSpan.FromMilliseconds(20));
        Assert.Equal(match.Games[0].Certain[17_000], late.Certain[17_000]);
    }

    /// <summary>Nobody's press is guessed, and several ticks come with each picture.</summary>
    [Fact]
    public void APressIsShownAsSoonAsItIsKnown()
    {
        var match = new Match(2, new(TimeSpan.FromMilliseconds(100), default, 0, false)) { PictureMilliseconds = 60 };
        var game = match.Games[0];
        for (var look = 0; look < 500; look++)
        {
            match.Run(TimeSpan.FromMilliseconds(60));
            Assert.Equal(game.Verified.State->Pressed[1], ((CounterFrame)game.Session.FramePredicted).State->Pressed[1]);
        }
    }

    [Fact]
    public void ASilentServerStopsTheMatchAtTheWindowAndItGoesOnAfterwards()
    {
        var match = new Match(2, default);
        match.Run(TimeSpan.FromSeconds(2));
        match.Network.Quality = new(default, default, 100, false);
        match.Run(TimeSpan.FromSeconds(5));
        var game = match.Games[0];
        Assert.Equal(60, game.Session.FramePredicted.Number - game.Verified.Number);
        Assert.InRange(game.Session.AccumulatedTime, 0.01, 0.25);
        match.Network.Quality = default;
        match.Run(TimeSpan.FromSeconds(3));
        Assert.InRange(game.Verified.Number, 590, 600);
        Assert.Equal(match.Games[1].Certain[590], game.Certain[590]);
    }

    [Fact]
    public void AMatchWhoseServerHasSleptGoesOnWhereItWas()
    {
        var match = new Match(1, default);
        match.Run(TimeSpan.FromSeconds(2));
        match.Sleep(TimeSpan.FromHours(3));
        match.Run(TimeSpan.FromSeconds(3));
        Assert.InRange(match.Games[0].Verified.Number, 290, 305);
    }

    /// <summary>The second line is slower than a session may predict ahead.</summary>
    [Theory]
    [InlineData(290, 15)]
    [InlineData(500, 60)]
    public void AHandIsObeyedOnASlowLineWithGapsOfTwoSeconds(int delayMilliseconds, int pictureMilliseconds)
    {
        var slow = new LinkQuality(TimeSpan.FromMilliseconds(delayMilliseconds), TimeSpan.FromMilliseconds(20), 2, true);
        var match = new Match(2, slow) { PictureMilliseconds = pictureMilliseconds };
        match.Run(TimeSpan.FromSeconds(5));
        var game = match.Games[0];
        var (pressed, arrived) = (0, 0);
        for (var gap = 0; gap < 10; gap++)
        {
            match.Network.Quality = slow with { LostPercent = 100 };
            match.Run(TimeSpan.FromSeconds(2));
            match.Network.Quality = slow;
            match.Run(TimeSpan.FromSeconds(3));
            var (pressedBefore, arrivedBefore) = (game.PressedHere, Arrived());
            match.Run(TimeSpan.FromSeconds(10));
            (pressed, arrived) = (pressed + game.PressedHere - pressedBefore, arrived + Arrived() - arrivedBefore);
        }
        Assert.InRange(pressed, 100, 200);
        Assert.InRange(arrived, pressed * 95 / 100, pressed * 105 / 100);
        Assert.All(match.Games, static game => Assert.Empty(game.Errors));

        int Arrived() => game.Presses.Count(press => press.Seat == match.SeatOf(game));
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(2, true)]
    public void AHandIsAnsweredInTheSameTickUnlessOthersHaveToHearOfIt(int machines, bool waits)
    {
        var match = new Match(machines, new(TimeSpan.FromMilliseconds(100), default, 0, false));
        match.Run(TimeSpan.FromSeconds(5));
        var game = match.Games[0];
        var atFirst = Unanswered();
        var hasWaited = false;
        for (var look = 0; look < 600; look++)
        {
            match.Run(TimeSpan.FromMilliseconds(15));
            hasWaited |= Unanswered() != atFirst;
        }
        Assert.Equal(waits, hasWaited);

        long Unanswered() => game.PressedHere - ((CounterFrame)game.Session.FramePredicted).State->Pressed[0];
    }

    [Fact]
    public void AloneEachTickIsSimulatedOnceAndIsFinalAtOnce()
    {
        var time = new ManualTime();
        var game = new CounterGame(3, 1);
        var session = new Lockstep.Session(new() { Time = time }, game, null, new() { Mode = GameMode.Local, Actors = [1, 0, 0] });
        for (var i = 0; i < 100; i++)
        {
            session.Update();
            time.Pass(TimeSpan.FromMilliseconds(10));
        }
        Assert.Equal((59, 59, 59), (game.Verified.Number, game.Simulated, game.Inputs));
        Assert.Equal(58, session.FramePredictedPrevious.Number);
        Assert.Same(session.FramePredicted, session.FrameVerified);
        session.Destroy();
        session.Destroy();
        Assert.Equal(["start 0", "ended", "destroyed"], game.Calls);
    }

    [Fact]
    public void AReplayGivesTheRecordedMatchAndHoldsItsLastFrame()
    {
        var time = new ManualTime();
        var game = new CounterGame(2, 1);
        var tape = new Tape(50);
        var session = new Lockstep.Session(
            new() { Time = time }, game, null, new() { Mode = GameMode.Replay, Actors = [1, 2], Replay = tape });
        for (var i = 0; i < 100; i++)
        {
            session.Update();
            Assert.Equal(game.Verified.Number == 50 && tape.Asked, session.IsReplayFinished);
            time.Pass(TimeSpan.FromMilliseconds(16));
        }
        Assert.Equal((50, 0), (game.Verified.Number, game.Inputs));
        Assert.Equal(50, game.Verified.State->Pressed[1]);
        Assert.Equal(0, game.Verified.State->Pressed[0]);
    }

    /// <summary>Messages repeat what isn't confirmed yet. At full pace, that alone would fill this line, and no hero could move.</summary>
    [Fact]
    public void HeroesObeyOnALineWithoutRoomForAllRepetitions()
    {
        var match = new Match(6, new(TimeSpan.FromMilliseconds(25), default, 0, false, BytesPerSecond: 12_000));
        match.Run(TimeSpan.FromMinutes(1));
        for (var look = 0; look < 3000; look++)
        {
            match.Run(TimeSpan.FromMilliseconds(20));
            // Nor may the line fill up again and again: the others' heroes would be seen where they were a second ago.
            Assert.All(match.Games, game => Assert.InRange(game.Session.FramePredicted.Number - game.Verified.Number, 0, 45));
        }
        foreach (var game in match.Games)
            Assert.InRange(game.Presses.Count(press => press.Seat == match.SeatOf(game)), game.PressedHere * 9 / 10, game.PressedHere);
    }

    /// <summary>Downloads fill the line now and then. Told less often, a machine would take longer to notice that it is free again.</summary>
    [Fact]
    public void ALineThatIsHeldUpForAMomentIsSoonAsQuickAsBefore()
    {
        var free = new LinkQuality(TimeSpan.FromMilliseconds(10), default, 0, false);
        var match = new Match(2, free);
        var game = match.Games[0];
        var guessed = 0.0;
        for (var download = 0; download < 20; download++)
        {
            match.Run(TimeSpan.FromSeconds(3));
            match.Network.Quality = free with { Delay = TimeSpan.FromMilliseconds(160) };
            match.Run(TimeSpan.FromSeconds(1));
            match.Network.Quality = free;
            guessed += TicksGuessed(match, game) / 20;
        }
        Assert.InRange(guessed, 0, 8);
    }

    [Fact]
    public void GarbageFromAMemberHarmsNobody()
    {
        var match = new Match(2, default);
        var random = new Random(1);
        var intruder = match.Network.Connect(2);
        for (var i = 0; i < 3000; i++)
        {
            var message = new byte[random.Next(200)];
            random.NextBytes(message);
            if (random.Next(2) == 0)
                message.AsSpan(0, Math.Min(message.Length, 30)).Clear();
            intruder.Send(message);
            match.Run(TimeSpan.FromMilliseconds(5));
        }
        Assert.InRange(match.Games[0].Verified.Number, 890, 900);
    }

    [Fact]
    public void WhoWasCutOffForFortySecondsPlaysOnWithinTwo()
    {
        var match = new Match(6, Bad);
        match.Run(TimeSpan.FromSeconds(20));
        match.CutOff.Add(2);
        match.Run(TimeSpan.FromSeconds(40));
        match.CutOff.Clear();
        Assert.InRange(SecondsUntilPlaying(match), 0.1, 2);
    }

    /// <summary>Without datagrams nothing is lost, but all that was sent during the cut comes at once after it.</summary>
    [Fact]
    public void WhoWasCutOffOnTheOrderedChannelPlaysOnWithinTwo()
    {
        var line = new LinkQuality(TimeSpan.FromMilliseconds(25), default, 0, false);
        var match = new Match(2, line);
        match.Run(TimeSpan.FromSeconds(10));
        for (var left = 10_000; left > 0; left -= 5)
        {
            match.Network.Quality = line with { Delay = line.Delay + TimeSpan.FromMilliseconds(left) };
            match.Run(TimeSpan.FromMilliseconds(5));
        }
        match.Network.Quality = line;
        Assert.InRange(SecondsUntilPlaying(match), 0.1, 2);
    }

    /// <summary>That a hand is read doesn't help as long as its inputs come too late.</summary>
    [Theory]
    [InlineData(1250, 100)]
    [InlineData(1400, 15)]
    [InlineData(10_000, 100)]
    public void WhoWasCutOffIsObeyedWithinASecond(int cutMilliseconds, int delayMilliseconds)
    {
        var match = new Match(2, new(TimeSpan.FromMilliseconds(delayMilliseconds), default, 0, false));
        match.Run(TimeSpan.FromSeconds(10));
        match.CutOff.Add(2);
        match.Run(TimeSpan.FromMilliseconds(cutMilliseconds));
        match.CutOff.Clear();
        Assert.InRange(TicksObeyedInFiveSeconds(match), 240, 300);
    }

    /// <summary>Nor does it guess more ticks than before, as if the line had become slower.</summary>
    [Theory]
    [InlineData(300, 15)]
    [InlineData(600, 200)]
    [InlineData(700, 300)]
    [InlineData(2000, 350)]
    [InlineData(5000, 200)]
    public void WhoseGameStoodStillIsObeyedWithinASecond(int pauseMilliseconds, int delayMilliseconds)
    {
        var match = new Match(2, new(TimeSpan.FromMilliseconds(delayMilliseconds), default, 0, false));
        match.Run(TimeSpan.FromSeconds(10));
        var game = match.Games[1];
        var guessed = TicksGuessed(match, game);
        StandStill();
        Assert.InRange(TicksObeyedInFiveSeconds(match), 240, 310);
        StandStill();
        Assert.Equal(guessed, TicksGuessed(match, game), 3.0);

        void StandStill()
        {
            match.Games.RemoveAt(1);
            match.Run(TimeSpan.FromMilliseconds(pauseMilliseconds));
            match.Games.Add(game);
        }
    }

    /// <summary>Its own inputs are as long as they may be, and new in every tick, so that there is much to send.</summary>
    [Fact]
    public void WhoConfirmsNothingIsSentLittleMoreThanAnother()
    {
        var (match, liar) = WithLiar(2);
        var (random, input, bytes) = (new Random(1), new byte[InputSet.MaxBytes], 0);
        for (var step = 0; step < 4000; step++)
        {
            random.NextBytes(input);
            liar.Send(Message(short.MinValue, match.Network.Server.LastTick + 2, input));
            match.Run(TimeSpan.FromMilliseconds(15));
            while (liar.TryReceive(out var message))
                bytes += message.Length;
        }
        output.WriteLine($"{bytes * 8 / 60e6:0.00} Mbit/s");
        Assert.InRange(bytes, 1, 60 * 75_000);
        Assert.InRange(match.Games[0].Verified.Number, 3590, 3610);
    }

    /// <summary>The others wait for an input that is on its way, but not for somebody who always lets them wait.</summary>
    [Theory]
    [InlineData(5, 900)]
    [InlineData(85, 0)]
    public void WhoIsAlwaysLateDelaysNobodyForLong(int lateByMilliseconds, int pauseMilliseconds)
    {
        var (match, liar) = WithLiar(2);
        var (delays, server, spoke) = (new List<double>(), match.Network.Server, 0);
        liar.Send(Message(0, 1, [1]));
        for (var step = 1; step <= 12_000; step++)
        {
            if (step * 5 - spoke >= pauseMilliseconds && Delay(step) >= lateByMilliseconds)
            {
                liar.Send(Message(0, server.LastTick + 1, [1]));
                spoke = step * 5;
            }
            match.Run(TimeSpan.FromMilliseconds(5));
            delays.Add(Delay(step));
        }
        output.WriteLine($"at first {delays.Take(200).Average():0} ms, then {delays.Skip(600).Average():0} ms");
        Assert.InRange(delays.Skip(600).Average(), -40, 25);

        double Delay(int step) => step * 5 - server.LastTick * 1000 / 60.0;
    }

    private static int TicksObeyedInFiveSeconds(Match match)
    {
        var obeyed = 0;
        match.Games[0].Tamper = frame => obeyed += frame.GetRawInput(1).IsEmpty ? 0 : 1;
        match.Run(TimeSpan.FromSeconds(5));
        return obeyed;
    }

    /// <summary>How many ticks are guessed, on average of two seconds. They hide the line's delay.</summary>
    private static double TicksGuessed(Match match, CounterGame game)
    {
        var ticks = 0;
        for (var look = 0; look < 100; look++)
        {
            match.Run(TimeSpan.FromMilliseconds(20));
            ticks += game.Session.FramePredicted.Number - game.Verified.Number;
        }
        return ticks / 100.0;
    }

    /// <summary>How long the second machine takes to catch up and to read its player's input again.</summary>
    private double SecondsUntilPlaying(Match match)
    {
        var (game, seconds) = (match.Games[1], 0.0);
        var inputs = game.Inputs;
        for (; seconds < 20 && (game.Verified.Number < match.Network.Server.LastTick - 40 || game.Inputs < inputs + 30); seconds += 0.02)
            match.Run(TimeSpan.FromMilliseconds(20));
        output.WriteLine($"{seconds:0.0} s");
        return seconds;
    }

    private static (Match Match, ICommunicator Liar) WithLiar(int actor)
    {
        var match = new Match(actor, default);
        match.Games.RemoveAt(actor - 1);
        return (match, match.Network.Connect(actor));
    }

    /// <summary>What a machine says that has received nothing, and has one input to give.</summary>
    private static byte[] Message(short roundTrip, int tick, byte[] input) =>
    [
        0, 0, 0, 0, .. BitConverter.GetBytes(roundTrip), .. new byte[17],
        .. BitConverter.GetBytes(tick), 1, 1, (byte)input.Length, 0, (byte)input.Length, .. input,
    ];

    /// <summary>Some machines, the server between them and a common clock.</summary>
    private sealed class Match
    {
        private readonly ManualTime _time = new();
        private readonly int[] _actors;
        private readonly Dictionary<CounterGame, int> _seats = [];
        private int _steps;

        public Match(int machines, LinkQuality quality)
        {
            // Two bots sit behind the humans, as in a real match.
            _actors = [.. Enumerable.Range(1, machines), .. new int[Math.Min(2, 7 - machines)]];
            Network = new(_actors, new() { Time = _time }, quality);
            for (var i = 1; i <= machines; i++)
                Join(i);
        }

        public MemoryNetwork Network { get; }
        public List<CounterGame> Games { get; } = [];
        public int PictureMilliseconds { get; init; } = 15;

        /// <summary>Members whom no message reaches, and who reach nobody.</summary>
        public HashSet<int> CutOff { get; } = [];

        public int SeatOf(CounterGame game) => _seats[game];

        public CounterGame Join(int actor)
        {
            var game = new CounterGame(_actors.Length, actor);
            _seats[game] = Array.IndexOf(_actors, actor);
            _ = new Lockstep.Session(
                new() { Time = _time }, game, new Line(this, actor), new() { Actors = _actors, LocalActor = actor });
            Games.Add(game);
            return game;
        }

        /// <summary>The machine stands still with all that runs on it, but its clock doesn't.</summary>
        public void Sleep(TimeSpan time) => _time.Pass(time);

        public void Run(TimeSpan time)
        {
            // Machines draw their frames neither in step with ticks nor at the same time.
            for (var passed = 0; passed < time.TotalMilliseconds; passed += 5)
            {
                for (var i = 0; i < Games.Count; i++)
                {
                    if ((_steps + i) % (PictureMilliseconds / 5) == 0)
                        Games[i].Session.Update();
                }
                _steps++;
                Network.Update();
                _time.Pass(TimeSpan.FromMilliseconds(5));
            }
        }
    }

    private sealed class Line(Match match, int actor) : ICommunicator
    {
        private readonly ICommunicator _line = match.Network.Connect(actor);

        public void Send(ReadOnlySpan<byte> message)
        {
            if (!match.CutOff.Contains(actor))
                _line.Send(message);
        }

        public bool TryReceive(out ReadOnlySpan<byte> message)
        {
            while (_line.TryReceive(out message))
                if (!match.CutOff.Contains(actor))
                    return true;
            return false;
        }
    }

    private sealed class Tape(int length) : IReplayProvider
    {
        private int _next = 1;

        public bool Asked { get; private set; }
        public bool Finished => Asked = _next > length;
        public bool HasAllInputForFrame(int frame, int playerCount) => frame == _next && playerCount == 2;
        public void FrameIsDone(int frame) => _next = frame + 1;

        public (byte[]? Bytes, InputFlags Flags) GetInputForFrame(int frame, int player) =>
            player == 0 ? (null, InputFlags.None) : ([3, 1, 7], InputFlags.Repeatable);
    }
}
