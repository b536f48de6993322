using System.Runtime.InteropServices;
using Thornmaw.Client.DevScenes;
using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests;

public sealed class ShowcaseTests : IDisposable
{
    public void Dispose() => GameLoop.Reset();

    /// <summary>Bones, particles and places come out equal, bit for bit, whenever the same keys are pressed.</summary>
    [Fact]
    public void TheSameScriptGivesTheSameWorld()
    {
        var first = Play(Key.D, 400);
        Assert.Equal(first, Play(Key.D, 400));
        Assert.NotEqual(first, Play(Key.A, 400));
    }

    private static ulong Play(Key key, int frames)
    {
        GameLoop.Reset();
        DeveloperScenes.Define();
        Scenes.Load("Showcase");
        for (var frame = 0; frame < frames; frame++)
        {
            if (frame == 30)
                Devices.PressKey(key);
            if (frame == 90)
                Devices.ReleaseKey(key);
            if (frame == 100)
                Devices.PressKey(Key.Space);
            GameLoop.Step(1 / 60f);
        }
        var hash = new HashCode64();
        foreach (var body in Objects.FindAll<SkinnedMeshRenderer>())
        {
            hash.Add(body.Transform.Position);
            foreach (var row in body.Skeleton!.SkinRows)
                hash.Add(row);
        }
        var particles = 0;
        foreach (var system in Objects.FindAll<ParticleSystem>())
        {
            foreach (var particle in system.Live)
                hash.Add(particle);
            particles += system.Live.Length;
        }
        Assert.True(particles > 20, $"only {particles} particles");
        return hash.Value;
    }

    private sealed class HashCode64
    {
        public ulong Value { get; private set; } = 14695981039346656037;

        public void Add<T>(T value) where T : unmanaged
        {
            foreach (var part in MemoryMarshal.AsBytes(new ReadOnlySpan<T>(in value)))
                Value = (Value ^ part) * 1099511628211;
        }
    }
}
