using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Where a hero looks for enemies that nobody has sent it to.</summary>
public readonly struct Surroundings(FPVector2 center, FP reach)
{
    public unsafe bool Holds(Character* self, Character* other) =>
        FPVector2.Distance(center, other->Transform2D.Position) <= reach + TargetingHelper.Radius(self) + TargetingHelper.Radius(other);
}
