using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Decides what a capture grants: one boost by weight, and all that come with every capture.</summary>
internal static unsafe class CampBoostDraw
{
    /// <summary>Draws one random number however long the list is, so that a change of it doesn't shift later draws.</summary>
    public static void Grant(Frame frame, Camp* camp, Character* capturer)
    {
        var boosts = camp->CampData.GetStatsForLevel(camp).onCapturedBoosts;
        if (boosts == null)
            return;

        FP total = 0;
        foreach (ref readonly var boost in boosts.AsSpan())
            total += FPMath.Max(0, boost.randomWeighting);

        var draw = frame.RNG->Next(0, total);
        foreach (ref readonly var boost in boosts.AsSpan())
        {
            var isDrawn = draw >= 0 && draw < boost.randomWeighting;
            if (boost.randomWeighting >= 0)
                draw -= boost.randomWeighting;
            if (isDrawn || boost.randomWeighting < 0)
                boost.GrantBoost(frame, camp, capturer);
        }
    }
}
