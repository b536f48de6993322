using BenchmarkDotNet.Attributes;
using Thornmaw.Client;
using Thornmaw.Client.DevScenes;
using Thornmaw.Desktop;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Benchmarks.Client;

/// <summary>
/// The processor's whole work for a frame of a match in which six heroes fight at one camp: simulation, views, effects and
/// what the graphics card is handed. Aim: 8 ms, nothing allocated.
/// </summary>
public class MatchFrameBenchmarks
{
    private readonly SceneView _view = new();

    [GlobalSetup]
    public void Open()
    {
        GameLoop.Reset();
        DeveloperScenes.Define();
        Log.MinimumLevel = LogLevel.Warning;
        Scenes.Load("Brawl");
        // The pools fill during the first minute.
        for (var i = 0; i < 4000; i++)
            Frame();
        if (CharacterView.GetLockstepGameState() != GameState.Running)
            throw new InvalidOperationException("Nobody plays.");
        Console.WriteLine($"{Renderer.All.Count} renderers, {ViewHelper.EntityRefToCharacterView.Count} characters");
    }

    [Benchmark]
    public void Frame()
    {
        GameLoop.Step(1 / 60f);
        if (Camera.Main is { } camera)
            _view.Gather(camera);
    }
}
