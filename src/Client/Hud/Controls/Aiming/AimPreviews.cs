using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Turns the previews below it with the aim.</summary>
public sealed class MobaPreviewDirectionTargetRotator : MobaPreviewBase
{
    public Transform? rotateAimPivot;

    protected override void OnEnabled() => MobaAbilityButtonsManager.UpdateSkillShotPreview.AddListener(SkillShotInput);

    protected override void OnDisabled() => MobaAbilityButtonsManager.UpdateSkillShotPreview.RemoveListener(SkillShotInput);

    private void SkillShotInput(Vector2 input, int attackNum) => rotateAimPivot!.Rotation =
        input.LengthSquared() < 0.001f ? Quaternion.Identity : Rotations.Look(new(input.X, 0, input.Y));
}

/// <summary>Moves an area's preview to where it will strike, or only turns it if the area stays on the hero.</summary>
public sealed class MobaPreviewGroundTargetPosition : MobaPreviewBase
{
    public Transform? m_circleTransform;

    private bool followAim;
    private Vector3 aim;
    private float maxRange = 1;

    protected override void OnEnabled()
    {
        MobaAbilityButtonsManager.PreviewAttackRange.AddListener(PreviewAttackRange);
        MobaAbilityButtonsManager.UpdateSkillShotPreview.AddListener(SkillShotInput);
    }

    protected override void OnDisabled()
    {
        MobaAbilityButtonsManager.PreviewAttackRange.RemoveListener(PreviewAttackRange);
        MobaAbilityButtonsManager.UpdateSkillShotPreview.RemoveListener(SkillShotInput);
    }

    protected override void OnLateFrame()
    {
        var place = m_circleTransform!;
        if (followAim)
        {
            place.Position = place.Parent!.Position + aim * maxRange;
            return;
        }
        (place.LocalPosition, place.LocalScale) = (Vector3.Zero, Vector3.One);
        place.Rotation = aim == Vector3.Zero ? Quaternion.Identity : Rotations.Look(aim);
    }

    private void PreviewAttackRange(bool on, int attackNum)
    {
        if (on && GetPreviewType(attackNum) == ShapeKind.Circle)
            (followAim, maxRange) = (!StaysOnHero(GetAbilityData(attackNum)), GetLevelStats(attackNum).Range.AsFloat);
        else
            (followAim, aim, maxRange) = (false, default, 1);
    }

    private void SkillShotInput(Vector2 input, int attackNum)
    {
        if (GetPreviewType(attackNum) == ShapeKind.Circle)
            aim = new(input.X, 0, input.Y);
    }

    /// <summary>An area that lets its user walk on strikes wherever the user is by then.</summary>
    private static bool StaysOnHero(AbilityData? ability) => ability is AOEAbilityData area && (area.PinnedToCenter || !area.AttackSequenceData.StopMovement);
}

/// <summary>Removes the aiming help from every hero but the local player's.</summary>
public sealed unsafe class MobaAbilityPlayerView : Vexil.extensions.mediation.View
{
    public EntityPrefabRoot? entityPrefabRoot;

    public override void Loaded()
    {
        base.Loaded();
        var hero = LockstepGame.Frame is { } frame && entityPrefabRoot.IsAlive() ? frame.GetCharacter(entityPrefabRoot.EntityRef) : null;
        if (hero == null || !LockstepGame.IsLocalPlayer(hero->Player))
            SceneObject.Destroy();
    }

    protected override void OnCreated()
    {
        entityPrefabRoot = entityPrefabRoot.OrNothing() ?? SceneObject.GetComponentInParent<EntityPrefabRoot>();
        base.OnCreated();
    }
}
