namespace Thornmaw.Simulation.AI;

/// <summary>More enemy heroes than friends are near, as far as the team sees.</summary>
public sealed unsafe class IsOutnumbered : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) =>
        Teamwork.CountEnemiesNear(frame, self) > Teamwork.CountFriendsNear(frame, self);
}

/// <summary>A friend is near, and together they are no fewer than the enemies that the team sees there.</summary>
public sealed unsafe class IsBackedByFriend : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) =>
        Teamwork.CountFriendsNear(frame, self) is var friends and > 1 && Teamwork.CountEnemiesNear(frame, self) <= friends;
}

/// <summary>A friend not far away has an enemy hero close by.</summary>
public sealed unsafe class IsFriendInFight : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) => Teamwork.FindFriendInFight(frame, self) != null;
}

/// <summary>Friends are on the field, but none of them is near.</summary>
public sealed unsafe class IsAwayFromFriends : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) => Teamwork.FindFriendToJoin(frame, self) != null;
}

/// <summary>More heroes of the own team are alive than of the enemy's.</summary>
public sealed unsafe class HasUpperHand : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) => Teamwork.Lead(frame, self) > 0;
}
