using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Where effects are attached to a rig.</summary>
public enum EffectTarget
{
    None = 0,
    SpawnRoot = 1,
    DeathRoot = 2,
    MovementRoot = 3,
    LeftHand = 4,
    LeftFoot = 5,
    LeftAuto = 6,
    LeftAbilityA = 7,
    LeftAbilityB = 8,
    LeftAbilityC = 9,
    RightFoot = 10,
    RightHand = 11,
    RightAuto = 12,
    RightAbilityA = 13,
    RightAbilityB = 14,
    RightAbilityC = 15,
    Neck = 16,
    Mouth = 17,
}

/// <summary>A named point of a rig.</summary>
[Storable]
public sealed class Target
{
    public EffectTarget EffectTarget;
    public Transform? Transform;
}

/// <summary>The points of a rig to which effects are attached.</summary>
public sealed class TargetMap : Behaviour
{
    private static Transform? pool;

    public List<Target> _targetList = [];

    private Dictionary<EffectTarget, Transform>? _targets;

    public Dictionary<EffectTarget, Transform> Targets =>
        _targets ??= _targetList.Where(target => target.Transform != null).ToDictionary(target => target.EffectTarget, target => target.Transform!);

    /// <summary>Below this, all rigs put the effects that they leave behind.</summary>
    public Transform GetPoolTransform() =>
        pool = pool.OrNothing() ?? SceneObject.GetComponentInParent<BrakkaEntityPrefabViewUpdater>()?.Transform ?? Transform.Root;
}
