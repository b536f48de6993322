using BenchmarkDotNet.Attributes;
using Thornmaw.Client;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Benchmarks;

/// <summary>A frame in which every slot for characters is taken and everybody fights: worse than any real match.</summary>
public unsafe class FrameBenchmarks
{
    // Half a second, in which every bot makes one decision.
    private const int Ticks = 30;

    private Frame _full = null!;
    private Frame _frame = null!;

    [GlobalSetup]
    public void Setup()
    {
        MatchContent.Load();
        var config = BotMatch.Create(seed: 1);
        var systems = SystemSetup.CreateSystems();
        _full = new Frame(systems, config, FP.One / 60);
        _frame = new Frame(systems, config, FP.One / 60);
        _full.Start();
        while (_full.Global->GameController.State != GameState.Running)
            Tick(_full);
        Fill();
        for (var tick = 0; tick < 600; tick++)
            Tick(_full);
        _frame.CopyFrom(_full);
    }

    [Benchmark(OperationsPerInvoke = Ticks)]
    public void TickOfAFullFrame()
    {
        _frame.CopyFrom(_full);
        for (var tick = 0; tick < Ticks; tick++)
            Tick(_frame);
    }

    [Benchmark]
    public void Copy() => _frame.CopyFrom(_full);

    [Benchmark]
    public ulong Checksum() => _full.CalculateChecksum();

    /// <summary>Crowds the middle of the map with heroes until there is no room for another.</summary>
    private void Fill()
    {
        var heroes = AssetDatabase.Current.All.OfType<HeroData>().ToArray();
        for (var i = 0; ; i++)
        {
            var team = i % 2 == 0 ? Team.Blue : Team.Red;
            var hero = heroes[i % heroes.Length].CreateCharacter(_full, team);
            if (hero == null)
                return;
            hero->Player = PlayerRef.None;
            hero->DynamicBody.Layer = Layers.HeroLayer(team);
            hero->Transform2D.Position = new(i % 12 * 2 - 12, i / 12 * 2 - 12);
            hero->AICharacterStatus.IsAI = true;
            hero->AITarget.IsNull = true;
            _full.Signals.OnCreateAI(hero->EntityRef);
        }
    }

    private static void Tick(Frame frame)
    {
        frame.ReleaseEvents();
        frame.Number++;
        frame.Simulate();
    }
}
