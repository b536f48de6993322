using BenchmarkDotNet.Attributes;
using Thornmaw.Client;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Benchmarks;

/// <summary>What a wrong prediction costs in an ordinary match: the verified frame is copied, and ten ticks run again.</summary>
public class RollbackBenchmarks
{
    private const int Minutes = 2;

    private Frame _certain = null!;
    private Frame _guessed = null!;

    [GlobalSetup]
    public void Setup()
    {
        MatchContent.Prepare();
        var config = BotMatch.Create(seed: 1);
        _certain = new Frame(SystemSetup.CreateSystems(), config, FP.One / 60);
        _guessed = new Frame(SystemSetup.CreateSystems(), config, FP.One / 60);
        _certain.Start();
        for (var tick = 0; tick < Minutes * 60 * 60; tick++)
            Tick(_certain);
    }

    [Benchmark]
    public void TenTicksAgain()
    {
        _guessed.CopyFrom(_certain);
        for (var i = 0; i < 10; i++)
            Tick(_guessed);
    }

    private static void Tick(Frame frame)
    {
        frame.ReleaseEvents();
        frame.Number++;
        frame.Simulate();
    }
}
