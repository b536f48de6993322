using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

// Walking to a goal instead of along a stick: straight where the way is free, by way points elsewhere.
public sealed unsafe partial class MovementSystem
{
    /// <summary>How near is near enough to a goal that is a place, and to one that is a character.</summary>
    private const int PlaceReached = 1;

    private const int CharacterReached = 2;

    /// <summary>Farther goals are walked to by way points, even in plain sight.</summary>
    private const int StraightWalk = 10;

    private const int TicksBetweenBlockChecks = 60;

    /// <summary>The square of the distance within which a hero straight ahead is in the way; the widest two touch at 2.2.</summary>
    private const int InTheWaySquared = 6;

    /// <summary>How far from a structure a hero begins to go around it: room enough to pass another hero on the outside.</summary>
    private const int RoomAroundStructures = 2;

    /// <summary>Farther than this from a structure, squared, no hero is caught between it and its sentinel.</summary>
    private const int BesideStructureSquared = 81;

    /// <summary>The cosine of the angle within which a hero is straight ahead.</summary>
    private static readonly FP StraightAhead = FP.Parse("0.9");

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
        if (distance < PlaceReached)
            ComeToRest(frame, character);
        else if (distance < StraightWalk && TargetingHelper.HasLineOfSight(frame, position, goal))
            // Two ticks ahead of its motion, so that it doesn't circle around the goal.
            WalkStraight(frame, character, goal - character->DynamicBody.Velocity * frame.DeltaTime * 2);
        else
            HandleTargetPathfinding(frame, character, goal);
    }

    /// <summary>Chases the target, and uses the queued ability as soon as it reaches.</summary>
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
        else if (TargetingHelper.CharacterCanSeeTargetPosition(frame, character, goal))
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
        frame.Signals.OnCharacterUseAbility(character->EntityRef, ability, queued.AbilityNum, range > 0 ? way / range : way);
        HandleCharacterAcceleration(frame, character, FPVector2.Zero);
        return true;
    }

    private static bool IsFollowingOwner(Character* character) =>
        character->CharacterData.SubType() == CharacterSubType.PetMob && character->Target.Ref == character->Owner.Ref;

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
            // No way leads there. That it stands still tells its brain to think of something else.
            HandleCharacterAcceleration(frame, character, FPVector2.Zero);
            return;
        }
        var wayPoint = path.Points[path.PathIndex];
        var direction = AroundStructure(frame, character, wayPoint) ?? (wayPoint - position).Normalized;
        HandleCharacterAcceleration(frame, character, KeepRight(frame, character, direction));
        HandleCharacterRotation(character);
    }

    /// <summary>
    /// The direction along a generator or nexus that stands between a hero and its goal; nothing when none does. Two who only
    /// pushed towards their goals would slide around it into each other, and stay wedged there.
    /// </summary>
    private static FPVector2? AroundStructure(Frame frame, Character* character, FPVector2 goal)
    {
        if (character->CharacterData is not HeroData)
            return null;
        var position = character->Transform2D.Position;
        ref var all = ref frame.Global->ObjectiveController;
        foreach (var reference in (ReadOnlySpan<EntityRefContainer>)[all.BlueShieldGen, all.RedShieldGen, all.BlueNexus, all.RedNexus])
        {
            var structure = frame.GetCharacter(reference);
            if (structure == null || FPVector2.DistanceSquared(structure->Transform2D.Position, position) > BesideStructureSquared)
                continue;
            if (AroundSentinel(frame, character, structure, goal) is { } outside)
                return outside;

            var toStructure = structure->Transform2D.Position - position;
            var radius = TargetingHelper.Radius(structure);
            var touching = radius + TargetingHelper.Radius(character);
            var near = touching + RoomAroundStructures;
            if (toStructure.SqrMagnitude > near * near || FPVector2.Distance(goal, structure->Transform2D.Position) < radius)
                continue;

            var direction = (goal - position).Normalized;
            var ahead = FPVector2.Dot(toStructure, direction);
            var toTheRight = FPVector2.Dot(toStructure, RightOf(direction));
            if (ahead > 0 && ahead < FPVector2.Distance(position, goal) && FPMath.Abs(toTheRight) < touching)
                return RightOf(toTheRight > 0 ? -toStructure : toStructure).Normalized;
        }
        return null;
    }

    /// <summary>A sentinel is too heavy to shove, and may leave no gap beside its structure. Whoever has to get past it does so on the outside.</summary>
    private static FPVector2? AroundSentinel(Frame frame, Character* hero, Character* structure, FPVector2 goal)
    {
        var camp = frame.GetCamp(structure->AICharacterStatus.ObjectiveProtectorCamp);
        var sentinel = camp == null ? null : frame.GetCharacter(camp->Mobs[0]);
        if (sentinel == null || sentinel->CharacterStatus.IsDead)
            return null;
        var place = sentinel->Transform2D.Position;
        var (toHero, toGoal) = (hero->Transform2D.Position - place, goal - place);
        var fromStructure = place - structure->Transform2D.Position;
        var (radius, heroRadius) = (TargetingHelper.Radius(sentinel), TargetingHelper.Radius(hero));
        var gap = fromStructure.Magnitude - radius - TargetingHelper.Radius(structure);
        var isInTheWay = toHero.Magnitude < radius + heroRadius + FP.Half && toGoal.Magnitude > radius && FPVector2.Dot(toHero, toGoal - toHero) < 0;
        if (!isInTheWay || gap > 2 * heroRadius)
            return null;

        var across = RightOf(fromStructure);
        var isHeroOnTheRight = FPVector2.Dot(toHero, across) > 0;
        if (isHeroOnTheRight == FPVector2.Dot(toGoal, across) > 0)
            return null;
        return RightOf(isHeroOnTheRight ? -toHero : toHero).Normalized;
    }

    private static FPVector2 RightOf(FPVector2 direction) => new(direction.Y, -direction.X);

    /// <summary>Two who meet head-on, each bound for a way point behind the other, would push for ever. Both step to their right.</summary>
    private static FPVector2 KeepRight(Frame frame, Character* character, FPVector2 direction)
    {
        foreach (var seat in frame.Global->GameController.AllPlayers)
        {
            var hero = frame.GetCharacter(seat);
            if (hero == null || hero == character || hero->CharacterStatus.IsDead)
                continue;
            var way = hero->Transform2D.Position - character->Transform2D.Position;
            if (way.SqrMagnitude < InTheWaySquared && FPVector2.Dot(way.Normalized, direction) > StraightAhead)
                return (direction + RightOf(direction)).Normalized;
        }
        return direction;
    }

    /// <summary>A blow or a chase can leave a character with a structure between it and its next way point.</summary>
    private static bool IsBlocked(Character* character) => character->DynamicBody.Velocity.Magnitude * 3 < character->CharacterStatus.Speed;

    private static bool StandsAtShutGate(Frame frame, Character* character, FPVector2 wayPoint)
    {
        if (!IsBlocked(character))
            return false;
        var position = character->Transform2D.Position;
        var ahead = position + (wayPoint - position).Normalized * (TargetingHelper.Radius(character) + FP.Half);
        return !TargetingHelper.CharacterCanSeeTargetPosition(frame, character, ahead) && TargetingHelper.HasLineOfSight_NoBrush(frame, position, ahead);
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
