using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.AI;

/// <summary>Writes into the log why a character does what it does.</summary>
internal static class Think
{
    /// <returns>Always true, so that a test can add the note to its condition.</returns>
    public static bool Note(string thought)
    {
        SimulationLog.Info(thought);
        return true;
    }
}
