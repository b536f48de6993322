using System.Numerics;
using Xunit;

namespace Thornmaw.Engine.Tests;

public sealed class ParticleSystemTests : EngineTest
{
    private readonly ParticleSystem _system;

    public ParticleSystemTests()
    {
        _system = new SceneObject("fire", null, active: false).AddComponent<ParticleSystem>();
        (_system.Rate, _system.Lifetime, _system.StartSpeed, _system.Shape) = (0, new(1, 1), Vector2.Zero, EmitterShape.Point);
    }

    [Fact]
    public void EachParticleMayEndInABurstOfAnotherSystem()
    {
        var embers = new SceneObject("embers").AddComponent<ParticleSystem>();
        (embers.Rate, embers.Lifetime, embers.StartSpeed, embers.Shape) = (0, new(9, 9), Vector2.Zero, EmitterShape.Point);
        (_system.OnParticleEnd, _system.CountOnParticleEnd) = (embers, 3);
        _system.Bursts = [new(0, 5), new(0.45f, 5)];
        (_system.Duration, _system.Loops, _system.MaximumCount) = (0.5f, false, 8);
        _system.SceneObject.SetActive(true);

        Step(6);
        Assert.Equal(8, _system.Live.Length);
        Assert.False(_system.IsEmitting);
        // Other code may move live particles. What follows at their end then appears at the new place.
        foreach (ref var particle in _system.Live)
            particle.Position = new(4, 0, 0);
        Step(12);
        Assert.Equal(0, _system.Live.Length);
        Assert.False(_system.IsPlaying);
        Assert.Equal(24, embers.Live.Length);
        Assert.All(embers.Live.ToArray(), ember => Assert.Equal(new Vector3(4, 0, 0), ember.Position));
    }

    [Fact]
    public void EveryRoundOfALoopHasItsBursts()
    {
        (_system.Duration, _system.Lifetime, _system.Bursts) = (0.5f, new(9, 9), [new(0, 2), new(0.2f, 1)]);
        _system.SceneObject.SetActive(true);
        Step(9, seconds: 0.15f);
        Assert.Equal(9, _system.Live.Length);
    }

    [Fact]
    public void ParticlesComeFromWhereTheBonesAreNow()
    {
        var renderer = new SceneObject("worm").AddComponent<SkinnedMeshRenderer>();
        renderer.Show(Bodies.Sculpt("worm", "detail 16\ncolour hide #00FF00\nbone hips 0 1 0\nball hips .2 hide"));
        renderer.Transform.Position = new(10, 0, 0);
        renderer.Skeleton!.Moves[0] = new(0, 2, 0);
        renderer.Skeleton.Solve();
        (_system.Shape, _system.Target) = (EmitterShape.Surface, renderer);
        _system.SceneObject.SetActive(true);

        _system.Emit(50);

        Assert.All(_system.Live.ToArray(), particle => Assert.Equal(0.2f, Vector3.Distance(particle.Position, new(10, 3, 0)), 0.03f));
        _system.SceneObject.SetActive(false);
        Assert.Equal(0, _system.Live.Length);
    }
}
