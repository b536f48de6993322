using BenchmarkDotNet.Attributes;
using Thornmaw.Client.DevScenes;
using Thornmaw.Desktop;
using Thornmaw.Engine;

namespace Thornmaw.Benchmarks.Engine;

/// <summary>
/// The processor's work for a frame with 60 animated bodies and 2,000 particles: the step of the world, and what the
/// graphics card is handed. Aim: 6 ms, nothing allocated.
/// </summary>
public class WorldFrameBenchmarks
{
    private readonly SceneView _view = new();

    [GlobalSetup]
    public void Open()
    {
        GameLoop.Reset();
        DeveloperScenes.Define();
        Scenes.Load("Crowd");
        for (var i = 0; i < 300; i++)
            Frame();
    }

    [Benchmark]
    public void Frame()
    {
        GameLoop.Step(1 / 60f);
        if (Camera.Main is { } camera)
            _view.Gather(camera);
    }

    [Benchmark]
    public void StepOnly() => GameLoop.Step(1 / 60f);
}
