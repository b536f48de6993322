using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Flies an ability through the air.</summary>
public static unsafe class AbilityDataExtentions
{
    /// <summary>Moves a triggered ability one tick towards a point and tells whether it is there.</summary>
    /// <remarks>
    /// The squared distance is compared with the plain step, so a slow shot arrives from a little further away. The
    /// speeds of all killstreaks are tuned to that.
    /// </remarks>
    public static bool OnMoveTo3D(this AbilityData abilityData, Frame frame, Ability* ability, FPVector3 targetPosition, FP speed)
    {
        if (!ability->AbilityResources.HasTriggered)
            return false;

        var distance = targetPosition - ability->Transform3D.Position;
        var step = speed * frame.DeltaTime;
        ability->Transform3D.Rotation = distance.ToYAngle();
        ability->Transform3D.Position = FPExtensions.MoveTowards(ability->Transform3D.Position, targetPosition, step);
        return distance.SqrMagnitude < step;
    }
}
