using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Shows who has defeated whom.</summary>
public sealed partial class KillNotificationManager
{
    /// <summary>The names of both, and the winner's team.</summary>
    public static BrakkaAction<string, string, Team> QueueKillMessage { get; } = new();
}
