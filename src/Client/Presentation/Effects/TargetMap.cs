using Thornmaw.Engine;

namespace Thornmaw.Client;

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

    /// <summary>The parent of the effects that rigs leave behind.</summary>
    public Transform GetPoolTransform() =>
        pool = pool.OrNothing() ?? SceneObject.GetComponentInParent<BrakkaEntityPrefabViewUpdater>()?.Transform ?? Transform.Root;
}
