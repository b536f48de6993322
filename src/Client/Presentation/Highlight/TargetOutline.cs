using Thornmaw.Client;
using Thornmaw.Engine;

namespace Thornmaw;

/// <summary>Switches its camera's outline on while the player has a target.</summary>
public sealed class TargetOutline : Behaviour
{
    protected override void OnEnabled() =>
        Listen(AttackTargetReticle.SetAttackTarget, target => GetComponent<ReplaceCameraShader>()!.Enabled = target.IsAlive());
}
