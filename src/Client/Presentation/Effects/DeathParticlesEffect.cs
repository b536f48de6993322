using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>What bursts out of a character that dies, and flies to who killed it.</summary>
public sealed class DeathParticlesEffect : Behaviour
{
    public Renderer? killer { get; private set; }

    public void SetKiller(Renderer? renderer) => killer = renderer.OrNothing();

    public void SetTarget(Renderer renderer) { }

    public void RunKillEffect() { }
}
