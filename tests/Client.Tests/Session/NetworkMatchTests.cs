using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Lockstep.Tests.Session;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests;

/// <summary>The whole match with the real content, on several machines at once.</summary>
public sealed class NetworkMatchTests
{
    private const int Machines = 2;

    [Fact]
    public void TwoMachinesPlayTheSameMatchOverBadLinks()
    {
        GameLoop.Reset();
        MatchContent.Load();
        LockstepRunner.Init(force: true);
        var config = BotMatch.Create(seed: 1);
        (config.GameMode, config.SkipIntro) = (GameMode.Multiplayer, true);
        for (var seat = 0; seat < Machines; seat++)
        {
            config.Players![seat].CharacterData = config.aiPlayers![seat].CharacterData;
            config.Players[seat].actorID = config.aiPlayers[seat].actorID = seat + 1;
        }

        var time = new ManualTime();
        var network = new MemoryNetwork(
            config.GetActors(), new() { Time = time }, new(TimeSpan.FromMilliseconds(150), TimeSpan.FromMilliseconds(40), 5, true));
        var restless = new SceneObject("Hand").AddComponent<RestlessHand>();
        var sessions = new Session[Machines];
        for (var i = 0; i < Machines; i++)
        {
            var settings = new SimulationConfig { Session = new() { Time = time } };
            sessions[i] = new(
                settings.Session, new LockstepGame(config, settings), network.Connect(i + 1),
                new() { Actors = config.GetActors(), LocalActor = i + 1 });
        }

        var faults = new List<string>();
        Log.Written += NoteFault;
        var heard = new List<(int Machine, int Tick, int Event)>();
        EventCharacterEvent.OnRaised = raised => heard.Add((restless.Machine, LockstepGame.Frame!.Number, raised.GetHashCode()));
        var checksums = new Dictionary<int, ulong>[Machines];
        try
        {
            for (var passed = 0; passed < 8_000; passed += 5)
            {
                restless.Machine = passed / 5 % Machines;
                sessions[restless.Machine].Update();
                var verified = sessions[restless.Machine].FrameVerified;
                (checksums[restless.Machine] ??= [])[verified.Number] = verified.CalculateChecksum();
                network.Update();
                time.Pass(TimeSpan.FromMilliseconds(5));
            }
        }
        finally
        {
            EventCharacterEvent.OnRaised = null;
            Log.Written -= NoteFault;
            foreach (var session in sessions)
                session.Destroy();
            GameLoop.Reset();
        }

        Assert.Empty(faults);
        var common = checksums[0].Keys.Intersect(checksums[1].Keys).ToArray();
        Assert.True(common.Length > 200);
        Assert.All(common, tick => Assert.True(checksums.All(machine => machine[tick] == checksums[0][tick]), $"tick {tick} differs"));
        Assert.True(heard.Count > 50);
        Assert.Equal(heard.Count, heard.Distinct().Count());

        void NoteFault(LogLevel level, string text, object? context)
        {
            if (level >= LogLevel.Error)
                faults.Add(text);
        }
    }

    /// <summary>Runs about and presses everything, on every machine something else.</summary>
    private sealed class RestlessHand : LocalInputSource
    {
        private readonly Random[] _random = [.. Enumerable.Range(0, Machines).Select(seed => new Random(seed))];
        private readonly FPVector2[] _stick = new FPVector2[Machines];

        public int Machine { get; set; }

        public override (Input Input, InputFlags Flags) PollInput(int player)
        {
            var random = _random[Machine];
            ref var stick = ref _stick[Machine];
            if (random.Next(20) == 0)
                stick = new FPVector2(random.Next(-9, 10), random.Next(-9, 10)).Normalized;
            var input = new Input
            {
                Movement = stick,
                AbilityAim = stick,
                Ability0 = random.Next(30) == 0,
                Ability1 = random.Next(60) == 0,
                Ability2 = random.Next(60) == 0,
                UpgradeInput = new() { Upgrade = random.Next(100) == 0, AbilityNum = random.Next(3) },
            };
            return (input, InputFlags.Repeatable);
        }
    }
}
