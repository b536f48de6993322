using System.Numerics;
using BenchmarkDotNet.Attributes;
using Thornmaw.Engine;

namespace Thornmaw.Benchmarks;

/// <summary>A frame of 10,000 objects with three components each: under 2 ms, and nothing allocated.</summary>
public class SceneBenchmarks
{
    private const int Count = 10_000;
    private SceneObject _template = null!;

    [Params(false, true)]
    public bool Moving { get; set; }

    [GlobalSetup]
    public void Fill()
    {
        GameLoop.Reset();
        var group = new SceneObject("group");
        for (var i = 0; i < Count; i++)
        {
            var walker = new SceneObject("walker", group.Transform);
            walker.AddComponent<Walker>().Moving = Moving;
            walker.AddComponent<Follower>();
            walker.AddComponent<Counter>();
        }
        _template = new SceneObject("template", null, active: false);
        for (var i = 0; i < 10; i++)
            new SceneObject("part", _template.Transform).AddComponent<Link>().Target = _template;
        GameLoop.Step(1 / 60f);
    }

    [Benchmark]
    public void Frame() => GameLoop.Step(1 / 60f);

    [Benchmark]
    public void CopyOfElevenObjects() => _template.Instantiate().Destroy();

    private sealed class Walker : Behaviour
    {
        public bool Moving;

        protected override void OnFrame()
        {
            if (Moving)
                Transform.LocalPosition += new Vector3(Clock.FrameTime, 0, 0);
        }
    }

    private sealed class Follower : Behaviour
    {
        private Vector3 _seen;

        protected override void OnLateFrame() => _seen = Transform.Position;
    }

    private sealed class Counter : Behaviour
    {
        private int _frames;

        protected override void OnFrame() => _frames++;
    }

    private sealed class Link : Behaviour
    {
        public SceneObject? Target;
    }
}
