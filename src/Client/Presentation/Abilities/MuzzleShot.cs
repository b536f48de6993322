using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>
/// Shows a shot leaving its user's weapon, hand or mouth. In the match it starts at the middle of its user, so the visible shot
/// joins that path on the way.
/// </summary>
public sealed unsafe class MuzzleShot : Behaviour
{
    /// <summary>Metres flown for each metre towards the true path. With fewer, the shot would hang in the air at first.</summary>
    private const float Approach = 3;

    private static readonly int Recoil = Animator.Hash("Recoil");

    /// <summary>The point of the user's rig where the shot begins.</summary>
    public EffectTarget Muzzle = EffectTarget.RightAuto;

    public SceneObject? Flash;

    private EntityPrefabRoot? _root;
    private Vector3 _usual;
    private Vector3 _start;
    private Vector3 _aside;

    protected override void OnCreated() => (_root, _usual) = (SceneObject.GetComponentInParent<EntityPrefabRoot>(), Transform.LocalPosition);

    protected override void OnEnabled()
    {
        (Transform.LocalPosition, _aside) = (_usual, Vector3.Zero);
        var shot = LockstepGame.Frame is { } frame && _root.IsAlive() ? frame.GetAbility(_root.EntityRef) : null;
        if (shot == null || !shot->Sender.TryGetCharacterView(out var sender))
            return;
        sender.charcterViewAnimatorController?.TrySetTrigger(Recoil);
        if (!sender.IsVisible || SequenceController.GetTransformFromEffectTarget(Muzzle, sender.TargetMap) is not { } muzzle)
            return;
        (_start, _aside) = (_root!.Transform.Position, muzzle.Position - Transform.Position);
        OnLateFrame();
        if (Flash == null)
            return;
        var flash = PoolController.SpawnInstance(Flash, _root.Transform.Parent);
        (flash.Transform.Position, flash.Transform.Rotation) = (muzzle.Position, sender.Transform.Rotation);
        PoolController.SetInstanceActive(flash, true);
    }

    protected override void OnLateFrame()
    {
        if (_aside == Vector3.Zero)
            return;
        var flown = Vector3.Distance(_root!.Transform.Position, _start);
        Transform.LocalPosition = _usual;
        Transform.Position += _aside * MathF.Max(1 - flown / (Approach * _aside.Length()), 0);
    }
}
