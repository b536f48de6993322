using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>What bursts out of a character that dies: a cloud, and the experience that flies to whoever killed it.</summary>
public sealed class DeathParticlesEffect : Behaviour
{
    /// <summary>The one on the same object when not set.</summary>
    public ParticleSystem? rootParticleSystem;

    public ParticleSystem? deathParticleSystem;

    /// <summary>Orbs of experience.</summary>
    public ParticleSystem? xpParticleSystem;

    /// <summary>How strongly an orb is drawn to the killer, by the seconds that it has left.</summary>
    public Curve followParticleLerpCurve = Curve.Parse("0 1, 1 0.8, 2 0.1");

    public float orbitalSpeed = 0.05f;
    public Vector3 SpinAxis = Vector3.UnitY;

    /// <summary>Lifts young orbs: metres a second for each second that they have left.</summary>
    public Vector3 VelocityByYouth = Vector3.UnitY * 3;

    /// <summary>Orbs set out for the killer when they have this many seconds left.</summary>
    public float remainingAgeActivation = 2;

    public AudioClip? rootParticleAudio;
    public AudioClip? XPParticlePickupAudio;

    private SequenceController? m_audioSequenceController;
    private CharacterViewVisionHandler? _vision;
    private bool _diedInSight;
    private bool playedXPAudio;

    public Renderer? killer { get; private set; }

    public SequenceController? AudioSequenceController =>
        m_audioSequenceController = m_audioSequenceController.OrNothing()
            ?? SceneObject.GetComponentInParent<SequenceController>()
            ?? SceneObject.GetComponentInParent<CharacterView>()?.SequenceController;

    private bool IsInSight => _vision?.GetIsShowing != false;

    /// <summary>Called at the moment of death.</summary>
    public void SetKiller(Renderer? renderer) => (killer, _diedInSight) = (renderer.OrNothing(), IsInSight);

    /// <summary>Lets the bursts come out of a body's surface.</summary>
    public void SetTarget(Renderer? surface)
    {
        if (surface is not MeshRenderer body)
            return;
        Emit(xpParticleSystem, body);
        Emit(deathParticleSystem, body);
        Emit(rootParticleSystem, body);
    }

    /// <summary>Shows a death that the player saw, even after the match has hidden the body. Others show nothing.</summary>
    public void RunKillEffect()
    {
        if (!IsActiveAndEnabled || !(_diedInSight || IsInSight))
            return;
        if (xpParticleSystem != null)
        {
            xpParticleSystem.SceneObject.SetActive(killer.IsAlive());
            xpParticleSystem.LocalSpace = false;
        }
        if (deathParticleSystem != null)
            deathParticleSystem.LocalSpace = false;
        if (rootParticleSystem == null)
            return;
        rootParticleSystem.LocalSpace = false;
        rootParticleSystem.Play();
        playedXPAudio = false;
        PlaySound(rootParticleAudio);
    }

    protected override void OnCreated()
    {
        rootParticleSystem ??= GetComponent<ParticleSystem>();
        if (deathParticleSystem != null)
            return;
        foreach (var system in SceneObject.GetComponentsInChildren<ParticleSystem>(includeInactive: true))
        {
            if (system != rootParticleSystem && system != xpParticleSystem)
                deathParticleSystem = system;
        }
    }

    protected override void OnEnabled() => (_vision, _diedInSight) = (SceneObject.GetComponentInParent<CharacterViewVisionHandler>(), false);

    protected override void OnFrame()
    {
        if (xpParticleSystem is not { IsPlaying: true } orbs)
            return;
        if (!killer.IsAlive())
        {
            killer = null;
            return;
        }
        var bounds = killer.Bounds;
        var home = orbs.LocalSpace ? orbs.Transform.InverseTransformPoint(bounds.Center) : bounds.Center;
        var swing = bounds.Size.Length() * orbitalSpeed;
        var isSteered = false;
        foreach (ref var orb in orbs.Live)
        {
            if (orb.Remaining > remainingAgeActivation)
                continue;
            var way = home - orb.Position;
            var orbit = Vector3.Cross(way, SpinAxis) * swing;
            orb.Velocity = orbit + (way - orbit) * followParticleLerpCurve.Evaluate(orb.Remaining) + VelocityByYouth * orb.Remaining;
            isSteered = true;
        }
        if (!isSteered || playedXPAudio)
            return;
        playedXPAudio = true;
        PlaySound(XPParticlePickupAudio);
    }

    private static void Emit(ParticleSystem? system, MeshRenderer surface)
    {
        if (system != null)
            (system.Shape, system.Target) = (EmitterShape.Surface, surface);
    }

    /// <summary>Not played by the rig, which is gone in the next frame together with its sounds.</summary>
    private void PlaySound(AudioClip? clip)
    {
        if (clip != null)
            WorldSounds.Play(clip, Transform.Position);
    }
}
