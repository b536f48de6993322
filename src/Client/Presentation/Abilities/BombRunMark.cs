using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Shows on the ground where a bomber is going to drop its bombs, for as long as it has any.</summary>
public sealed unsafe class BombRunMark : Behaviour
{
    public WarnColorTemplate? Colors;

    private EntityPrefabRoot? _root;
    private Projector _ground = null!;

    protected override void OnCreated()
    {
        _root = SceneObject.GetComponentInParent<EntityPrefabRoot>();
        _ground = SceneObject.GetOrAddComponent<Projector>();
        _ground.Mark = GroundMark.Lane;
    }

    protected override void OnLateFrame()
    {
        var frame = LockstepGame.Frame;
        var killstreak = frame == null || _root == null ? null : frame.GetKillstreak(_root.EntityRef);
        _ground.Enabled = killstreak != null && killstreak->killstreakState is { active: true, ammo: > 0 };
        if (!_ground.Enabled || killstreak->killstreakBehaviour is not BombRunKillStreak { m_projectileLink.Instance: { } bomb } run)
            return;
        ref readonly var places = ref killstreak->killstreakState.locations.locations;
        var (target, way) = (places[0].ToWorld(), Vector3.Normalize(places[2].ToWorld() with { Y = 0 }));
        var (reach, blast) = (run.GetMaxRange().AsFloat / 2, bomb.effectRadius.AsFloat);
        Transform.Position = (target - way * (reach + blast)) with { Y = 0 };
        Transform.Rotation = Rotations.Look(way);
        _ground.Size = new(2 * blast, 2 * (reach + blast));
        _ground.Fill = Math.Clamp(1 - (Vector3.Dot(target - killstreak->Transform3D.Position.ToWorld(), way) - reach) / (3 * reach), 0, 1);
        var owner = frame!.GetCharacter(killstreak->owner);
        if (Colors != null && owner != null)
            _ground.Color = Colors.Of(owner->CharacterStatus.Team, helps: false);
    }
}
