using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.AI;

/// <summary>What a bot knows of its team: who is near, who needs help, and which side has more heroes alive.</summary>
internal static unsafe class Teamwork
{
    /// <summary>Heroes this near to each other take part in the same fight.</summary>
    private const int Near = 15;

    /// <summary>An enemy this close to a friend is fighting it, or is about to.</summary>
    private const int Fighting = 12;

    /// <summary>How far a bot comes to help.</summary>
    private const int HelpReach = 35;

    /// <summary>
    /// A bot sets out to join a friend who is farther away than the first distance, and stops within the second. With a
    /// single distance, it would turn around at every step.
    /// </summary>
    private const int Apart = 18;

    private const int Met = 9;

    /// <summary>The hero itself counts among its friends.</summary>
    public static int CountFriendsNear(Frame frame, Character* self) =>
        Count(frame, self, self->CharacterStatus.Team, self->Transform2D.Position, Near);

    public static int CountEnemiesNear(Frame frame, Character* self) =>
        Count(frame, self, self->CharacterStatus.Team.Opponent(), self->Transform2D.Position, Near);

    /// <summary>The number of living heroes of the own team, minus those of the enemy's.</summary>
    public static int Lead(Frame frame, Character* self)
    {
        var lead = 0;
        foreach (var seat in frame.Global->GameController.AllPlayers)
        {
            var hero = frame.GetCharacter(seat);
            if (hero != null && !hero->CharacterStatus.IsDead)
                lead += hero->CharacterStatus.Team == self->CharacterStatus.Team ? 1 : -1;
        }

        return lead;
    }

    /// <summary>The nearest friend who has an enemy hero close by; null when nobody in reach has.</summary>
    public static Character* FindFriendInFight(Frame frame, Character* self)
    {
        var enemy = self->CharacterStatus.Team.Opponent();
        Character* nearest = null;
        FP least = HelpReach;
        foreach (var seat in frame.Global->GameController.AllPlayers)
        {
            var friend = frame.GetCharacter(seat);
            if (!IsCloserFriend(self, friend, least) || Count(frame, self, enemy, friend->Transform2D.Position, Fighting) == 0)
                continue;
            least = FPVector2.Distance(friend->Transform2D.Position, self->Transform2D.Position);
            nearest = friend;
        }

        return nearest;
    }

    /// <summary>The nearest friend on the field, unless the two are together already.</summary>
    public static Character* FindFriendToJoin(Frame frame, Character* self)
    {
        Character* nearest = null;
        var least = FP.MaxValue;
        foreach (var seat in frame.Global->GameController.AllPlayers)
        {
            var friend = frame.GetCharacter(seat);
            if (!IsCloserFriend(self, friend, least) || friend->CharacterStatus.InHealZone)
                continue;
            least = FPVector2.Distance(friend->Transform2D.Position, self->Transform2D.Position);
            nearest = friend;
        }

        if (nearest == null)
            return null;
        var isOnTheWay = !self->AITarget.IsNull && FPVector2.Distance(self->AITarget.Position, nearest->Transform2D.Position) < Met;
        return least < (isOnTheWay ? Met : Apart) ? null : nearest;
    }

    /// <summary>The path node nearest to a friend: it can always be reached, and doesn't change at every step.</summary>
    public static FPVector2 MeetingPoint(Frame frame, Character* friend)
    {
        var place = friend->Transform2D.Position;
        var nodes = frame.Global->PathfindingData?.Nodes ?? [];
        var nearest = PathfindingHelper.FindClosestNode(nodes, place);
        return nearest < 0 ? place : nodes[nearest].Position;
    }

    private static bool IsCloserFriend(Character* self, Character* other, FP least) =>
        other != null
        && other != self
        && !other->CharacterStatus.IsDead
        && other->CharacterStatus.Team == self->CharacterStatus.Team
        && FPVector2.Distance(other->Transform2D.Position, self->Transform2D.Position) < least;

    /// <summary>How many living heroes of a team stand near a place, as far as the observer's team sees them.</summary>
    private static int Count(Frame frame, Character* observer, Team team, FPVector2 place, FP reach)
    {
        var count = 0;
        foreach (var seat in frame.Global->GameController.AllPlayers)
        {
            var hero = frame.GetCharacter(seat);
            if (hero != null
                && hero->CharacterStatus.Team == team
                && !hero->CharacterStatus.IsDead
                && FPVector2.Distance(hero->Transform2D.Position, place) <= reach
                && TargetingHelper.IsSeenBy(observer->CharacterStatus.Team, hero))
                count++;
        }

        return count;
    }
}
