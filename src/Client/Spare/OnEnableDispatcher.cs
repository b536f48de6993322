using System.Collections;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Raises one wired event when it is enabled and another some time later, unless it is disabled before.</summary>
public sealed class OnEnableDispatcher : Behaviour
{
    /// <summary>Seconds.</summary>
    public float delay;

    /// <summary>Also counts while the game's clock is slowed or stopped.</summary>
    public bool realTime;

    private Routine? handle;

    [Stored, FormerName("OnEnabled")] public EngineEvent<SceneObject> WhenEnabled { get; } = new();

    [Stored] public EngineEvent<SceneObject> DelayedOnEnabled { get; } = new();

    protected override void OnEnabled()
    {
        WhenEnabled.Invoke(SceneObject);
        StopRoutine(handle);
        handle = StartRoutine(RaiseLater());
    }

    // Disabling only the component doesn't stop its routines.
    protected override void OnDisabled() => StopRoutine(handle);

    private IEnumerator RaiseLater()
    {
        yield return realTime ? Wait.RealSeconds(delay) : Wait.Seconds(delay);
        DelayedOnEnabled.Invoke(SceneObject);
    }
}
