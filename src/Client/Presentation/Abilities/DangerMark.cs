using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// Draws on the ground what an ability is about to strike: its true place and shape, in the colour of whom it threatens,
/// filling up until the moment has come.
/// </summary>
public sealed unsafe class DangerMark : Behaviour
{
    /// <summary>The part of a circle that jaws and fists sweep, in degrees.</summary>
    private const float Sweep = 80;

    public EntityPrefabRoot? Root;
    public WarnColorTemplate? Colors;

    private Projector _ground = null!;
    private float _wholeTime;

    protected override void OnCreated()
    {
        Root ??= SceneObject.GetComponentInParent<EntityPrefabRoot>();
        _ground = SceneObject.GetOrAddComponent<Projector>();
    }

    protected override void OnEnabled()
    {
        _wholeTime = 0;
        Follow();
    }

    protected override void OnLateFrame() => Follow();

    private void Follow()
    {
        // When the match is over, nothing strikes any more.
        var isOver = CharacterView.GetLockstepGameState() == GameState.Ended;
        var ability = LockstepGame.Frame is { } frame && !isOver && Root.IsAlive() ? frame.GetAbility(Root.EntityRef) : null;
        _ground.Enabled = ability != null;
        if (ability == null)
            return;
        Transform.LocalScale = Vector3.One / Vector3.Max(Transform.Parent?.WorldScale ?? Vector3.One, new(0.001f));
        var stats = ability->AbilityData.GetStatsForLevel(ability);
        switch (ability->AbilityData)
        {
            case AOEAbilityData:
                ShowArea(ability, stats.ShapeConfig);
                break;
            case MovementAbilityData movement:
                ShowWay(ability, movement, stats.ShapeConfig?.CircleRadius.AsFloat ?? 0);
                break;
            case ProjectileAbilityData:
                ShowLane(ability, stats.ShapeConfig?.CircleRadius.AsFloat ?? 0, stats.Range.AsFloat);
                break;
            case KillstreakAbilityData shot:
                ShowImpact(ability, shot.effectRadius.AsFloat);
                break;
            default:
                ShowSweep(ability);
                break;
        }
        var helps = stats.Damage < 0 || stats.OnHitEffects is [{ IsFriendly: true }, ..];
        if (Colors != null)
            _ground.Color = Colors.Of(AbilitySight.TeamOf(ability), helps);
        if (ability->AbilityData is not KillstreakAbilityData)
            _ground.Fill = ability->AbilityResources.HasTriggered
                ? 0
                : Part(ability->AbilityResources.Timer, ability->AbilityData.AttackSequenceData.RampUpDuration);
    }

    private void ShowArea(Ability* ability, ShapeConfig? shape)
    {
        var place = AbilitySight.PlaceOf(ability);
        if (shape is not { Kind: ShapeKind.Box })
        {
            Put(GroundMark.Disc, place, new(2 * (shape?.CircleRadius.AsFloat ?? 1)));
            return;
        }
        var way = DirectionOf(ability);
        Put(GroundMark.Lane, place - way * (shape.BoxExtents.Y.AsFloat / 2), new(shape.BoxExtents.X.AsFloat, shape.BoxExtents.Y.AsFloat), way);
    }

    private void ShowWay(Ability* ability, MovementAbilityData movement, float radius)
    {
        var (from, to) = (ability->Transform2D.Position.ToWorld(), ability->AbilityResources.EndPosition.ToWorld());
        if (movement.MovementAbilityType == MovementAbilityType.Jump)
            Put(radius > 0 ? GroundMark.Disc : GroundMark.Ring, to, new(2 * (radius > 0 ? radius : 1)));
        else
            Put(GroundMark.Arrow, from, new(2 * MathF.Max(radius, 0.8f), MathF.Max(Vector3.Distance(from, to), 0.1f)), to - from);
    }

    /// <summary>The range begins at the edge of the user's body, about a metre out, and the shot strikes with its edge.</summary>
    private void ShowLane(Ability* shot, float radius, float range) =>
        Put(GroundMark.Lane, shot->Transform2D.Position.ToWorld(), new(2 * radius, range + 1 + radius), DirectionOf(shot));

    private void ShowSweep(Ability* ability)
    {
        var target = LockstepGame.Frame!.GetCharacter(ability->Target);
        var from = ability->Transform2D.Position.ToWorld();
        if (ability->Sender.TryGetPrefabInstance(out var sender))
            from = sender.Transform.Position;
        var way = target == null ? DirectionOf(ability) : target->Transform2D.Position.ToWorld() - from;
        Put(GroundMark.Sector, from, new(2 * (way.Length() + 0.8f)), way);
        _ground.Angle = Sweep;
    }

    private void ShowImpact(Ability* shot, float radius)
    {
        ref readonly var resources = ref shot->AbilityResources;
        var victim = LockstepGame.Frame!.GetCharacter(shot->Target);
        var place = victim != null ? victim->Transform2D.Position
            : resources.EndPosition != FPVector2.Zero || !shot->Transform3D.use3D ? resources.EndPosition
            : shot->Transform3D.Position.To2D();
        Put(GroundMark.Disc, place.ToWorld(), new(2 * radius));
        // Either the time to the impact or the height above the ground tells how near it is.
        var left = (shot->Transform3D.use3D ? shot->Transform3D.Position.Y : resources.Timer).AsFloat;
        _wholeTime = MathF.Max(_wholeTime, left);
        _ground.Fill = _wholeTime > 0 ? Math.Clamp(1 - left / _wholeTime, 0, 1) : 1;
    }

    private void Put(GroundMark mark, Vector3 place, Vector2 size, Vector3 way = default)
    {
        (_ground.Mark, _ground.Size) = (mark, size);
        (Transform.Position, Transform.Rotation) = (place with { Y = 0 }, Rotations.Look(way with { Y = 0 }));
    }

    private static Vector3 DirectionOf(Ability* ability) => MathHelper.DirectionFromRotation(ability->Transform2D.Rotation).ToWorld();

    private static float Part(FP time, FP whole) => whole > 0 ? Math.Clamp(time.AsFloat / whole.AsFloat, 0, 1) : 1;
}
