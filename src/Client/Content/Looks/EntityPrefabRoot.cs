using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>The root of every view that stands for something in the match, and the one place that knows which.</summary>
public sealed class EntityPrefabRoot : Behaviour, IPoolable
{
    /// <summary>The view template that this copy was made for.</summary>
    public string AssetGuid = "";

    public EntityRef EntityRef;

    /// <summary>What is moved and turned; this object itself when nothing is set.</summary>
    public Transform? transformTarget;

    public bool SetSceneobjectActiveOnSpawn = true;
    public bool SetSceneobjectInactiveOnDespawn = true;

    /// <summary>When not set, the view ends by itself after its entity has gone.</summary>
    public bool DespawnAutomaically = true;

    /// <summary>Seconds by which the view trails behind; 0 shows the exact place.</summary>
    public float InterpolatePositionSpeed = 0.1f;

    public float InterpolateRotationSpeed = 0.1f;

    /// <summary>Off for what stands still until it leaps: between two ticks it is nowhere else.</summary>
    public bool SlidesBetweenTicks { get; set; } = true;

    public bool IsActive { get; private set; }

    public void Activate()
    {
        IsActive = true;
        if (SetSceneobjectActiveOnSpawn)
            SceneObject.SetActive(true);
    }

    public void Deactivate()
    {
        IsActive = false;
        if (SetSceneobjectInactiveOnDespawn)
            SceneObject.SetActive(false);
    }
}
