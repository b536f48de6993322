using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

public sealed unsafe partial class AbilitySystem
{
    /// <summary>The first thing in the way of a cast.</summary>
    public struct RayCastCollisionData
    {
        public bool hit;
        public FPVector2 point;
    }

    /// <summary>Carries the user of a charge or jump one tick further.</summary>
    private static void CarrySender(Frame frame, Ability* ability, MovementAbilityData data, Character* sender, Character* target)
    {
        var position = ability->Transform2D.Position;
        if (target != null)
        {
            var toTarget = target->Transform2D.Position - position;
            var untilTouch = toTarget.Magnitude - TargetingHelper.Radius(target) - TargetingHelper.Radius(sender);
            ability->AbilityResources.EndPosition = position + toTarget.Normalized * untilTouch;
        }

        var way = ability->AbilityResources.EndPosition - position;
        var direction = way.Normalized;
        var step = data.GetMovementStatsForLevel(ability).Speed * frame.DeltaTime;
        if (way.SqrMagnitude < step * step)
        {
            if (data.MovementAbilityType == MovementAbilityType.Jump)
                StrikeLandingArea(frame, ability, data);
            if (target != null)
                Hit(frame, ability, data, target);
            Consume(frame, ability, data, sender);
            return;
        }

        var next = position + direction * step;
        var radius = TargetingHelper.Radius(sender);
        var obstacle = FindObstacle(frame, ability, data, next + direction * radius);
        if (obstacle.hit)
        {
            var untilTouch = FPMath.Max(0, (obstacle.point - position).Magnitude - radius);
            ability->AbilityResources.EndPosition = position + direction * untilTouch;
            Consume(frame, ability, data, sender);
            return;
        }
        ability->Transform2D.Position = next;
        sender->Transform2D.Position = next;
    }

    /// <summary>A charge is stopped by any wall; a jump only by the map's edge, when it would come down on or behind it.</summary>
    /// <param name="front">Where the foremost point of the user's body is about to be.</param>
    private static RayCastCollisionData FindObstacle(Frame frame, Ability* ability, MovementAbilityData data, FPVector2 front)
    {
        var position = ability->Transform2D.Position;
        if (data.MovementAbilityType == MovementAbilityType.Charge)
            return RaycastCollisionCheck(frame, position, front, TargetingHelper.WallLayer);

        var edge = RaycastCollisionCheck(frame, position, front, TargetingHelper.OuterWallOnlyLayer);
        var end = ability->AbilityResources.EndPosition;
        var landsBeyond = edge.hit
            && !CircleCollisionCheck(frame, end, FP.FromRaw(655), TargetingHelper.OuterWallOnlyLayer).hit
            && IsInsideMap(frame, end);
        return landsBeyond ? default : edge;
    }

    /// <summary>A point is inside when the map's edge lies in every direction from it.</summary>
    private static bool IsInsideMap(Frame frame, FPVector2 point)
    {
        var farAway = 2 * frame.Map.WorldExtent;
        return IsEdge(new(farAway, 0)) && IsEdge(new(-farAway, 0)) && IsEdge(new(0, farAway)) && IsEdge(new(0, -farAway));

        bool IsEdge(FPVector2 way) => RaycastCollisionCheck(frame, point, point + way, TargetingHelper.OuterWallOnlyLayer).hit;
    }

    private static void StrikeLandingArea(Frame frame, Ability* ability, AbilityData data)
    {
        if (data.GetStatsForLevel(ability).ShapeConfig is not { Kind: not ShapeKind.None } shape)
            return;
        using var hits = frame.Scene.OverlapShape(
            ability->Transform2D.Position, ability->Transform2D.Rotation, shape, ~Layers.Mask(Layers.Ability), QueryOptions.SkipStatics);
        for (var i = 0; i < hits.Count; i++)
        {
            var struck = frame.GetCharacter(hits[i].Entity);
            if (struck != null && struck->EntityRef != ability->Sender)
                Hit(frame, ability, data, struck);
        }
    }

    private static void Consume(Frame frame, Ability* ability, AbilityData data, Character* sender)
    {
        frame.Events.OnMoveAbilityConsumed(sender->EntityRef, ability->EntityRef);
        data.AbilityDestroyed(frame, ability);
        ability->Transform2D.Position = ability->AbilityResources.EndPosition;
        sender->Transform2D.Position = ability->AbilityResources.EndPosition;
        ReleaseSender(sender, data);
    }

    /// <summary>Lets the user of a charge or jump walk again. A dead one's body stays disabled until it respawns.</summary>
    private static void ReleaseSender(Character* sender, AbilityData data)
    {
        if (sender == null || data.Type() != AbilityType.Movement)
            return;
        sender->CharacterStatus.BeingMovedByAbility = false;
        if (!sender->CharacterStatus.IsDead)
            sender->DynamicBody.Enabled = true;
    }

    public static RayCastCollisionData RaycastCollisionCheck(Frame frame, FPVector2 start, FPVector2 end, int layerMask)
    {
        using var hits = frame.Scene.Linecast(start, end, layerMask);
        return hits.Count > 0 ? new RayCastCollisionData { hit = true, point = hits[0].Point } : default;
    }

    public static RayCastCollisionData CircleCollisionCheck(Frame frame, FPVector2 center, FP radius, int layerMask)
    {
        using var hits = frame.Scene.OverlapCircle(center, radius, layerMask);
        return hits.Count > 0 ? new RayCastCollisionData { hit = true, point = hits[0].Point } : default;
    }
}
