using BenchmarkDotNet.Attributes;
using Thornmaw.Client;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Benchmarks;

/// <summary>What a wrong guess costs: taking over the last certain frame and simulating ten ticks again.</summary>
public class FrameBenchmarks
{
    private readonly Frame _certain = PlayedFrame.Create(seconds: 60);
    private readonly Frame _guessed = PlayedFrame.Create(seconds: 0);

    [Benchmark]
    public void Copy() => _guessed.CopyFrom(_certain);

    [Benchmark]
    public ulong Checksum() => _certain.CalculateChecksum();

    [Benchmark]
    public void TenTicksAgain()
    {
        _guessed.CopyFrom(_certain);
        for (var i = 0; i < 10; i++)
            PlayedFrame.Tick(_guessed);
    }
}

/// <summary>A match of six bots on the real map, some time after its start.</summary>
internal static class PlayedFrame
{
    public static Frame Create(int seconds)
    {
        MatchContent.Prepare();
        var players = new RuntimePlayer[6];
        for (var seat = 0; seat < players.Length; seat++)
        {
            players[seat] = new()
            {
                CharacterData = new() { Guid = "tracker" },
                Team = seat % 2 == 0 ? Team.Blue : Team.Red,
                actorID = -1,
            };
        }
        var config = new RuntimeConfig
        {
            Seed = 1,
            SkipIntro = true,
            isAIEnabled = true,
            GameConfigData = new() { Guid = "match-rules" },
            MapObjectivePointsData = new() { Guid = "training-ground-layout" },
            Map = new() { Guid = "training-ground" },
            aiPlayers = players,
            Players = [.. players.Select(_ => new RuntimePlayer())],
        };
        var frame = new Frame(SystemSetup.CreateSystems(), config, FP.One / 60);
        frame.Start();
        for (var i = 0; i < seconds * 60; i++)
            Tick(frame);
        return frame;
    }

    public static void Tick(Frame frame)
    {
        frame.Number++;
        frame.Simulate();
        frame.ReleaseEvents();
    }
}
