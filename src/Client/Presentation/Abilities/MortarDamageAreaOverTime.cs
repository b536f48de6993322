using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Narrows the area of a mortar shell from where it may fall to where it burns.</summary>
public sealed unsafe class MortarDamageAreaOverTime : Behaviour
{
    public Transform? scaleTransform;

    private EntityPrefabRoot? _root;

    public EntityPrefabRoot? PrefabRoot => _root ??= GetComponent<EntityPrefabRoot>();

    protected override void OnFrame()
    {
        if (scaleTransform == null || PrefabRoot is not { } root || LockstepGame.Frame is not { } frame)
            return;
        var shell = frame.GetAbility(root.EntityRef);
        var killstreak = shell == null ? null : frame.GetKillstreak(shell->Sender);
        if (killstreak == null || shell->AbilityData is not KillstreakAbilityData data || killstreak->killstreakBehaviour is not MortarKillStreak mortar)
            return;
        var blast = data.effectRadius.AsFloat;
        var spread = 2 * mortar.radius.AsFloat / 3;
        scaleTransform.LocalScale = new Vector3(float.Lerp(blast, spread, Math.Clamp(shell->AbilityResources.Timer.AsFloat, 0, 1)));
    }
}
