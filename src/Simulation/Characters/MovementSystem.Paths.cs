using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

// Walks a character to a goal instead of by its player's stick: straight where the way is free, otherwise along waypoints.
public sealed unsafe partial class MovementSystem
{
    /// <summary>How near a character has to come to a place, or to another character, to have reached it.</summary>
    private const int PlaceReached = 1;

    private const int CharacterReached = 2;

    /// <summary>A hero whose way a gate bars, even with its end, is nearer than this to the gate's middle.</summary>
    private const int GateReached = 6;

    /// <summary>Goals farther away than this are reached along waypoints, even in plain sight.</summary>
    private const int StraightWalk = 10;

    private const int TicksBetweenBlockChecks = 60;

    private static void HandleAIMovement(Frame frame, Character* character)
    {
        var target = frame.GetCharacter(character->Target);
        if (target != null)
        {
            HandlePathfindMovement(frame, character, target);
            return;
        }
        if (character->AITarget.IsNull)
            return;

        var position = character->Transform2D.Position;
        var goal = character->AITarget.Position;
        var distance = FPVector2.Distance(position, goal);
        if (distance < PlaceReached || IsCrowdedOut(character, distance))
            ComeToRest(frame, character);
        else if (distance < StraightWalk && TargetingHelper.HasLineOfSight(frame, position, goal))
            // Allows for the character's motion in the next two ticks, so that it doesn't circle around the goal.
            WalkStraight(frame, character, goal - character->DynamicBody.Velocity * frame.DeltaTime * 2);
        else
            HandleTargetPathfinding(frame, character, goal);
    }

    /// <summary>Chases the target, and uses the queued ability as soon as the target is in range.</summary>
    private static void HandlePathfindMovement(Frame frame, Character* character, Character* target)
    {
        var position = character->Transform2D.Position;
        var place = target->Transform2D.Position;
        ref var lastKnown = ref character->AICharacterStatus.LastKnownTargetLocation;
        if (TargetingHelper.HasVision(character, target, frame))
            lastKnown = place;
        if (TryUseQueuedAbility(frame, character, target))
            return;

        var goal = lastKnown;
        if (IsFollowingOwner(character))
        {
            goal = lastKnown = place;
            if (FPVector2.Distance(position, goal) - TargetingHelper.Radius(target) < CharacterReached)
            {
                ComeToRest(frame, character);
                return;
            }
            if (TargetingHelper.HasLineOfSight_NoBrush(frame, position, goal))
            {
                WalkStraight(frame, character, goal);
                return;
            }
        }

        if (FPVector2.Distance(position, goal) < CharacterReached)
            ComeToRest(frame, character);
        else if (TargetingHelper.CharacterCanSeeTargetPosition(frame, character, goal) || IsAtGate(frame, character, target))
            WalkStraight(frame, character, goal);
        else
            HandleTargetPathfinding(frame, character, lastKnown);
    }

    private static bool TryUseQueuedAbility(Frame frame, Character* character, Character* target)
    {
        var queued = character->QueuedAbility;
        if (queued.Ref is not { } ability)
            return false;
        var range = ability.GetStatsForLevel(character->AbilityStatus.AbilityLevels[queued.AbilityNum]).Range;
        if (!TargetingHelper.InAttackRange(frame, character, target, range))
            return false;
        var way = target->Transform2D.Position - character->Transform2D.Position;
        if (ability is MovementAbilityData { IsEscape: true })
            way = -way.Normalized * range;
        frame.Signals.OnCharacterUseAbility(character->EntityRef, ability, queued.AbilityNum, range > 0 ? way / range : way);
        HandleCharacterAcceleration(frame, character, FPVector2.Zero);
        return true;
    }

    /// <summary>
    /// A player attacks a gate from close by. The gate blocks the way to its own middle, so a hero with a short reach has to
    /// slide along it until it can strike.
    /// </summary>
    private static bool IsAtGate(Frame frame, Character* character, Character* target) =>
        !character->AICharacterStatus.IsAI && target->CharacterData.SubType() == CharacterSubType.Gate
        && FPVector2.Distance(character->Transform2D.Position, target->Transform2D.Position) < GateReached
        && TargetingHelper.HasVision(character, target, frame);

    private static bool IsFollowingOwner(Character* character) =>
        character->CharacterData.SubType() == CharacterSubType.PetMob && character->Target.Ref == character->Owner.Ref;

    /// <summary>All but the first beast of a camp have one place. Whoever finds it taken rests beside it, or they would push each other for ever.</summary>
    private static bool IsCrowdedOut(Character* character, FP distance) =>
        character->CharacterData.SubType() == CharacterSubType.CampMob && IsBlocked(character)
        && distance < PlaceReached + TargetingHelper.Radius(character);

    private static void HandleTargetPathfinding(Frame frame, Character* character, FPVector2 end)
    {
        var position = character->Transform2D.Position;
        ref var path = ref character->AICharacterStatus.AIPathfindingPoints;
        if (path.IsNull || (frame.Number % TicksBetweenBlockChecks == 0 && IsBlocked(character)))
            PathfindingHelper.FindPath(frame, character, position, end);
        if (!path.IsNull
            && FPVector2.Distance(path.Points[path.PathIndex], position) < 2 * TargetingHelper.Radius(character)
            && ++path.PathIndex >= AIPathfindingContainer.PointsSize)
            PathfindingHelper.FindPath(frame, character, position, end);

        if (path.IsNull || StandsAtShutGate(frame, character, path.Points[path.PathIndex]))
        {
            // No way leads to the goal. The character stops, which tells its brain to choose another one.
            HandleCharacterAcceleration(frame, character, FPVector2.Zero);
            return;
        }
        var wayPoint = path.Points[path.PathIndex];
        var direction = AroundStructure(frame, character, wayPoint) ?? (wayPoint - position).Normalized;
        HandleCharacterAcceleration(frame, character, KeepRight(frame, character, direction));
        HandleCharacterRotation(character);
    }

    private static void WalkStraight(Frame frame, Character* character, FPVector2 goal)
    {
        character->AICharacterStatus.AIPathfindingPoints.IsNull = true;
        var direction = AroundStructure(frame, character, goal) is { } around
            ? KeepRight(frame, character, around)
            : (goal - character->Transform2D.Position).Normalized;
        HandleCharacterAcceleration(frame, character, direction);
        HandleCharacterRotation(character);
    }

    private static void ComeToRest(Frame frame, Character* character)
    {
        character->AICharacterStatus.AIPathfindingPoints.IsNull = true;
        HandleCharacterAcceleration(frame, character, FPVector2.Zero);
    }
}
