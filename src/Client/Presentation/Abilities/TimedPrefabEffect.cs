using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>An effect that appears after a delay, stays for a while, winds down and goes by itself.</summary>
public sealed class TimedPrefabEffect : Behaviour
{
    public float SpawnDelay;
    public float Duration = 1;

    /// <summary>Seconds in which the last particles may fade.</summary>
    public float _particleSystemPostCooldown;

    /// <summary>Switched on after the delay; everything plays from the start when there is none.</summary>
    public SceneObject? InnerObject;

    public bool UseObjectPool = true;

    private readonly List<ParticleSystem> _systems = [];
    private double _start;
    private bool _isShown;

    protected override void OnCreated() => SceneObject.GetComponentsInChildren(_systems, includeInactive: true);

    protected override void OnEnabled()
    {
        (_start, _isShown) = (Clock.Now, false);
        if (SpawnDelay <= 0)
            Show();
    }

    protected override void OnFrame()
    {
        var time = Clock.Now - _start - SpawnDelay;
        if (time >= 0 && !_isShown)
            Show();
        if (time >= Duration + _particleSystemPostCooldown)
            SceneObject.SetActive(false);
        else if (time >= Duration)
            Stop();
    }

    protected override void OnDisabled()
    {
        InnerObject?.SetActive(false);
        if (UseObjectPool)
            PoolController.DespawnInstance(SceneObject);
        else
            SceneObject.Destroy();
    }

    private void Show()
    {
        _isShown = true;
        InnerObject?.SetActive(true);
        foreach (var system in _systems)
            system.Play(withChildren: false);
    }

    private void Stop()
    {
        foreach (var system in _systems)
            system.Stop(withChildren: false);
    }
}
