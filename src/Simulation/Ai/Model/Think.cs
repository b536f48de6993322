using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.AI;

/// <summary>Lets people who look into the log follow what moves a character.</summary>
internal static class Think
{
    /// <returns>Always true, so that a test can note that it holds.</returns>
    public static bool Note(string thought)
    {
        SimulationLog.Info(thought);
        return true;
    }
}
