using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Counts down until the local hero comes back.</summary>
public sealed partial class DeathTimer
{
    public static BrakkaAction StartDeathTimer { get; } = new();
}
