using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Vibrates the gamepad when an effect appears near the player.</summary>
public sealed class HapticEmitter : Behaviour
{
    /// <summary>Tags the place that the player looks at.</summary>
    public const string Player = "LocalPlayerCameraPosition";

    public HapticType HapticType = HapticType.MediumImpact;

    /// <summary>Metres; 0 means everywhere.</summary>
    public float DistanceToHaptic;

    protected override void OnEnabled()
    {
        if (Objects.FindWithTag(Player) is not { } player)
            return;
        if (DistanceToHaptic <= 0 || Vector3.Distance(player.Transform.Position, Transform.Position) <= DistanceToHaptic)
            Haptics.Play(HapticType);
    }
}
