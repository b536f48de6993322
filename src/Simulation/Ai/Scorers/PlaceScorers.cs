using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.AI;

public sealed unsafe class IsAITargetNull : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) => self->AITarget.IsNull;
}

public sealed unsafe class IsAITargetNotNull : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) => !self->AITarget.IsNull;
}

/// <summary>The character is on its way back to where it came into the match.</summary>
public sealed unsafe class IsGoingHome : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) =>
        !self->AITarget.IsNull && self->AITarget.Position == self->AICharacterStatus.SpawnLocation;
}

public sealed unsafe class IsNotMoving : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) => self->DynamicBody.Velocity.Magnitude <= 0;
}

public sealed unsafe class IsNearSpawnLocation : ScorerBase
{
    private static readonly FP Near = FP.Parse("0.1");

    protected override bool Holds(Frame frame, Character* self) =>
        FPVector2.Distance(self->Transform2D.Position, self->AICharacterStatus.SpawnLocation) < Near;
}

/// <summary>The character stands on the point that it was going to.</summary>
public sealed unsafe class IsNearAITargetLocation : ScorerBase
{
    private static readonly FP Near = FP.Parse("0.01");

    protected override bool Holds(Frame frame, Character* self) =>
        !self->AITarget.IsNull
        && FPVector2.Distance(self->Transform2D.Position, self->AITarget.Position) < TargetingHelper.Radius(self) + Near;
}

/// <summary>The way to the point that the character goes to is short and straight.</summary>
public sealed unsafe class IsAITargetInLineOfSight : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) =>
        !self->AITarget.IsNull
        && FPVector2.Distance(self->Transform2D.Position, self->AITarget.Position) < 10
        && TargetingHelper.HasLineOfSight(frame, self->Transform2D.Position, self->AITarget.Position);
}

/// <summary>The character is on its own team's half of the map.</summary>
public sealed unsafe class IsOnLocalSide : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) =>
        Battlefield.IsOwnHalf(self->CharacterStatus.Team, self->Transform2D.Position) && Think.Note("On Local Side");
}
