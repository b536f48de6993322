namespace Thornmaw.Simulation.AI;

/// <summary>Comes to the aid of a friend who has an enemy hero close by.</summary>
public sealed unsafe class GetFriendInFight : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think)
    {
        var friend = Teamwork.FindFriendInFight(frame, self);
        if (friend != null)
            self->GoTo(Teamwork.MeetingPoint(frame, friend));
    }
}

/// <summary>Goes back to the nearest friend.</summary>
public sealed unsafe class GetFriendToJoin : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think)
    {
        var friend = Teamwork.FindFriendToJoin(frame, self);
        if (friend != null)
            self->GoTo(Teamwork.MeetingPoint(frame, friend));
    }
}
