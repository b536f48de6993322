using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>The root of every entity's view, and the only component that knows which entity it shows.</summary>
public sealed class EntityPrefabRoot : Behaviour, IPoolable
{
    /// <summary>The view template that this copy was made for.</summary>
    public string AssetGuid = "";

    public EntityRef EntityRef;

    /// <summary>The transform that is moved and turned; null for that of this object.</summary>
    public Transform? transformTarget;

    public bool SetSceneobjectActiveOnSpawn = true;
    public bool SetSceneobjectInactiveOnDespawn = true;

    /// <summary>When false, the view stays after its entity has gone, and despawns itself later.</summary>
    public bool DespawnAutomaically = true;

    /// <summary>Seconds by which the view trails behind; 0 shows the exact place.</summary>
    public float InterpolatePositionSpeed = 0.1f;

    public float InterpolateRotationSpeed = 0.1f;

    /// <summary>False for objects that stand still and then jump: they are not drawn on the way between two places.</summary>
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
