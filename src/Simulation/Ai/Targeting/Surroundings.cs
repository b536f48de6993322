using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The area in which a hero looks for enemies by itself, without an order from its player.</summary>
public readonly struct Surroundings(FPVector2 center, FP reach)
{
    public unsafe bool Holds(Character* self, Character* other) =>
        FPVector2.Distance(center, other->Transform2D.Position) <= reach + TargetingHelper.Radius(self) + TargetingHelper.Radius(other);
}
