using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Marks whom the local hero attacks.</summary>
public sealed partial class AttackTargetReticle
{
    /// <summary>The view of the new target, or nothing.</summary>
    public static BrakkaAction<Transform?> SetAttackTarget { get; } = new();
}
