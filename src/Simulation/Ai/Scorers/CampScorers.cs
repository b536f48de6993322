using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.AI;

/// <summary>Base of the tests that keep a mob near its camp.</summary>
public abstract unsafe class CampScorer : ScorerBase
{
    protected sealed override bool Holds(Frame frame, Character* self)
    {
        var camp = frame.GetCamp(self->Owner);
        return camp != null && Holds(frame, self, camp, camp->CampData.GetStatsForLevel(camp).mobsMaxDistance);
    }

    protected abstract bool Holds(Frame frame, Character* self, Camp* camp, FP reach);

    protected static FP DistanceFromSpawn(Character* self) =>
        FPVector2.Distance(self->Transform2D.Position, self->AICharacterStatus.SpawnLocation);
}

public sealed unsafe class IsWithinCampRange : CampScorer
{
    protected override bool Holds(Frame frame, Character* self, Camp* camp, FP reach) => DistanceFromSpawn(self) < reach;
}

/// <summary>The mob has strayed too far from where it belongs.</summary>
public sealed unsafe class IsOutsideCampRange : CampScorer
{
    protected override bool Holds(Frame frame, Character* self, Camp* camp, FP reach) => DistanceFromSpawn(self) > reach;
}

/// <summary>The target has left the camp's surroundings.</summary>
public sealed unsafe class IsTargetOutsideCampRange : CampScorer
{
    protected override bool Holds(Frame frame, Character* self, Camp* camp, FP reach)
    {
        var target = frame.GetCharacter(self->Target);
        return target != null && FPVector2.Distance(target->Transform2D.Position, camp->Transform2D.Position) > reach;
    }
}
