using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

// Finds the way around what can't be pushed aside: structures, their sentinels, other heroes and closed gates.
public sealed unsafe partial class MovementSystem
{
    /// <summary>The square of the distance at which a hero ahead is in the way. The two widest heroes touch at 2.2.</summary>
    private const int InTheWaySquared = 6;

    /// <summary>How far from a structure a hero begins to go around it: room enough to pass another hero on the outside.</summary>
    private const int RoomAroundStructures = 2;

    /// <summary>The square of the distance beyond which neither a structure nor a sentinel can be in a hero's way. Most are passed over by it.</summary>
    private const int FarAwaySquared = 81;

    /// <summary>The cosine of the angle within which a hero is straight ahead.</summary>
    private static readonly FP StraightAhead = FP.Parse("0.9");

    /// <summary>
    /// The direction along a generator or nexus that stands between a hero and its goal; null when none does. Two
    /// heroes who only pushed towards their goals would slide around it into each other, and stay wedged there.
    /// </summary>
    private static FPVector2? AroundStructure(Frame frame, Character* character, FPVector2 goal)
    {
        if (character->CharacterData is not HeroData)
            return null;
        ref var all = ref frame.Global->ObjectiveController;
        foreach (var reference in (ReadOnlySpan<EntityRefContainer>)[all.BlueShieldGen, all.RedShieldGen, all.BlueNexus, all.RedNexus])
        {
            var structure = frame.GetCharacter(reference);
            if (structure != null && (AroundSentinel(frame, character, structure, goal) ?? Along(character, structure, goal)) is { } detour)
                return detour;
        }
        return null;
    }

    /// <summary>The direction past the structure; null unless it is close and the straight way leads into it.</summary>
    private static FPVector2? Along(Character* hero, Character* structure, FPVector2 goal)
    {
        if (IsFarAway(hero, structure))
            return null;
        var position = hero->Transform2D.Position;
        var toStructure = structure->Transform2D.Position - position;
        var radius = TargetingHelper.Radius(structure);
        var touching = radius + TargetingHelper.Radius(hero);
        var near = touching + RoomAroundStructures;
        var isGoalInside = FPVector2.Distance(goal, structure->Transform2D.Position) < radius;
        if (toStructure.SqrMagnitude > near * near || isGoalInside)
            return null;

        var direction = (goal - position).Normalized;
        var ahead = FPVector2.Dot(toStructure, direction);
        var toTheRight = FPVector2.Dot(toStructure, RightOf(direction));
        var isBetween = ahead > 0 && ahead < FPVector2.Distance(position, goal);
        if (!isBetween || FPMath.Abs(toTheRight) >= touching)
            return null;
        return RightOf(toTheRight > 0 ? -toStructure : toStructure).Normalized;
    }

    /// <summary>
    /// The direction in which the hero passes a structure's sentinel; null when it isn't in the way. A sentinel is too
    /// heavy to push, and may leave no gap between itself and the structure or a wall.
    /// </summary>
    private static FPVector2? AroundSentinel(Frame frame, Character* hero, Character* structure, FPVector2 goal)
    {
        var camp = frame.GetCamp(structure->AICharacterStatus.ObjectiveProtectorCamp);
        var sentinel = camp == null ? null : frame.GetCharacter(camp->Mobs[0]);
        if (sentinel == null || sentinel->CharacterStatus.IsDead || IsFarAway(hero, sentinel))
            return null;

        var place = sentinel->Transform2D.Position;
        var (toHero, toGoal) = (hero->Transform2D.Position - place, goal - place);
        var (radius, heroRadius) = (TargetingHelper.Radius(sentinel), TargetingHelper.Radius(hero));
        var room = toHero.Magnitude - radius - heroRadius;
        var isTouching = room < FP.Half;
        var isGoalFree = toGoal.Magnitude > radius;
        var walksIntoIt = FPVector2.Dot(toHero, toGoal - toHero) < 0;
        if (!isTouching || !isGoalFree || !walksIntoIt)
            return null;

        var right = RightOf(-toHero).Normalized;
        var fromStructure = place - structure->Transform2D.Position;
        var gap = fromStructure.Magnitude - radius - TargetingHelper.Radius(structure);
        if (gap > 2 * heroRadius)
        {
            // The shorter way, unless a wall shuts it. Looked for beside the line to the goal, since what lies beside the hero changes on the way.
            var abeam = RightOf(toGoal).Normalized;
            var isOnTheRight = FPVector2.Dot(toHero, abeam) > 0;
            var widest = place + (isOnTheRight ? abeam : -abeam) * (radius + 2 * heroRadius);
            var isFree = FPVector2.Dot(toHero, toGoal) > 0 || TargetingHelper.HasLineOfSight_NoBrush(frame, place, widest);
            return TurnTo(isOnTheRight == isFree ? right : -right);
        }

        // The sentinel is in the way only if hero and goal are on different sides of the line through it and its structure.
        var across = RightOf(fromStructure);
        var isHeroOnTheRight = FPVector2.Dot(toHero, across) > 0;
        var isGoalOnTheRight = FPVector2.Dot(toGoal, across) > 0;
        if (isHeroOnTheRight == isGoalOnTheRight)
            return null;
        return TurnTo(isHeroOnTheRight ? right : -right);

        // The nearer the sentinel, the farther the hero turns. Turned at once, it would sway between this way and the straight one.
        FPVector2 TurnTo(FPVector2 side) => FPVector2.Lerp(side, (toGoal - toHero).Normalized, room / FP.Half).Normalized;
    }

    /// <summary>Heroes who meet head-on both step to their right, or they would push against each other for ever.</summary>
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

    private static bool IsFarAway(Character* hero, Character* other) =>
        FPVector2.DistanceSquared(hero->Transform2D.Position, other->Transform2D.Position) > FarAwaySquared;

    private static FPVector2 RightOf(FPVector2 direction) => new(direction.Y, -direction.X);

    /// <summary>
    /// Something holds the character up, such as a structure between it and its next waypoint. It may be fast all the same:
    /// along a wall it slides to and fro.
    /// </summary>
    private static bool IsBlocked(Character* character) =>
        FPVector2.Dot(character->DynamicBody.Velocity, character->CharacterStatus.MoveInputDirection) * 3 < character->CharacterStatus.Speed;

    private static bool StandsAtShutGate(Frame frame, Character* character, FPVector2 wayPoint)
    {
        if (!IsBlocked(character))
            return false;
        var position = character->Transform2D.Position;
        var ahead = position + (wayPoint - position).Normalized * (TargetingHelper.Radius(character) + FP.Half);
        return !TargetingHelper.CharacterCanSeeTargetPosition(frame, character, ahead) && TargetingHelper.HasLineOfSight_NoBrush(frame, position, ahead);
    }
}
