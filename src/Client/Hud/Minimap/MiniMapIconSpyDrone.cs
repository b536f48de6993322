using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Lets the whole map glow while the player's own spy drone is out.</summary>
public sealed class MiniMapIconSpyDrone : Behaviour
{
    [Stored] private FadeImage _fadeImage = null!;

    protected override void OnEnabled()
    {
        this.Listen<EventKillstreakSpawnedEvent>(Spawned);
        this.Listen<EventKillstreakDestroyedEvent>(Destroyed);
    }

    private void Spawned(EventKillstreakSpawnedEvent spawned)
    {
        if (SpyDrones.IsOwn(spawned))
            _fadeImage.SceneObject.SetActive(true);
    }

    private void Destroyed(EventKillstreakDestroyedEvent destroyed)
    {
        if (destroyed.owner == ViewHelper.LocalPlayerEntityRef)
            _fadeImage.SceneObject.SetActive(false);
    }
}

internal static unsafe class SpyDrones
{
    /// <summary>Whether the local player has sent out the drone that sees the whole map.</summary>
    public static bool IsOwn(EventKillstreakSpawnedEvent spawned)
    {
        if (spawned.owner != ViewHelper.LocalPlayerEntityRef || LockstepGame.Frame is not { } frame)
            return false;
        var killstreak = frame.GetKillstreak(spawned.killstreak);
        return killstreak != null && killstreak->killstreakBehaviour is LargeDroneKillStreak;
    }
}
