using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

public sealed unsafe partial class AbilitySystem
{
    /// <summary>Puts a live ability into the match; false when there is no room for another.</summary>
    /// <param name="aim">Comes back as the direction that the ability really took.</param>
    /// <param name="delay">Seconds to wait before the ability winds up.</param>
    private static bool CreateAbility(
        Frame frame, Character* sender, AbilityData data, int level, Character* target, ref FPVector2 aim, FP delay)
    {
        var ability = frame.CreateAbility();
        if (ability == null)
            return false;

        ability->Sender = sender->EntityRef;
        ability->AbilityData = data;
        ability->Prefab = frame.FindPrefab(data.PrefabName);
        ability->Transform2D = sender->Transform2D;
        ability->Level = level;
        ability->Target.IsNull = true;
        ability->AbilityResources.Timer = -delay;
        ShapeConfig? shape = data.GetStatsForLevel(level).ShapeConfig;
        if (shape is { Kind: not ShapeKind.None })
        {
            ability->DynamicBody.InitKinematic(shape);
            ability->DynamicBody.IsTrigger = true;
            ability->DynamicBody.Enabled = false;
            ability->DynamicBody.Layer = Layers.Ability;
        }

        switch (data)
        {
            case MeleeAbilityData:
                ability->Target = target == null ? sender->Target : EntityRefContainer.Of(target);
                break;
            case ProjectileAbilityData projectile:
                PlaceProjectile(ability, sender, projectile, target, ref aim);
                break;
            case AOEAbilityData area:
                PlaceArea(ability, sender, area, target, ref aim);
                break;
            case MovementAbilityData movement:
                PlaceMovement(ability, sender, movement, target, ref aim);
                if (movement.Skillshot && !sender->AICharacterStatus.IsAI)
                    LeaveBehind(frame, sender, ability);
                break;
        }

        frame.Signals.ForceAbilityVisionCheck(ability->EntityRef);
        frame.Events.OnAbilityUsed(sender->EntityRef, data, sender->Target.Ref);
        return true;
    }

    private static void PlaceProjectile(
        Ability* ability, Character* sender, ProjectileAbilityData data, Character* target, ref FPVector2 aim)
    {
        var flight = data.GetProjectileStatsForLevel(ability);
        FPVector2 direction;
        if (data.Skillshot)
            direction = aim = AimOrFacing(aim, sender);
        else if (flight.Homing)
        {
            ability->Target = EntityRefContainer.Of(target);
            return;
        }
        else
            direction = target->Transform2D.Position - sender->Transform2D.Position;

        direction = AimOrFacing(direction, sender).Normalized;
        ability->DynamicBody.Velocity = direction * flight.Speed;
        ability->Transform2D.Rotation = MathHelper.RotationFromDirection(direction);
    }

    private static void PlaceArea(Ability* ability, Character* sender, AOEAbilityData data, Character* target, ref FPVector2 aim)
    {
        var stats = data.GetStatsForLevel(ability);
        var toTarget = target == null ? default : target->Transform2D.Position - sender->Transform2D.Position;
        if (!data.PinnedToCenter)
        {
            if (!data.Skillshot && stats.Range > 0)
                aim = FPVector2.ClampMagnitude(toTarget / stats.Range, 1);
            ability->Transform2D.Position += aim * stats.Range;
            return;
        }

        aim = AimOrFacing(data.Skillshot ? aim : FPVector2.ClampMagnitude(toTarget, 1), sender);
        ability->Transform2D.Rotation = MathHelper.RotationFromDirection(aim);
        if (stats.Range > FP.FromRaw(655))
            ability->Transform2D.Position += aim.Normalized * ReachOf(stats.ShapeConfig);
    }

    /// <summary>From the centre of a shape to its near edge.</summary>
    private static FP ReachOf(ShapeConfig? shape) => shape?.Kind switch
    {
        ShapeKind.Circle => shape.CircleRadius,
        ShapeKind.Box => shape.BoxExtents.Y / 2,
        _ => 0,
    };

    private static void PlaceMovement(
        Ability* ability, Character* sender, MovementAbilityData data, Character* target, ref FPVector2 aim)
    {
        var isJump = data.MovementAbilityType == MovementAbilityType.Jump;
        // A hero that jumps passes over the others, and would push them away if its body stayed enabled.
        if (isJump)
            sender->DynamicBody.Enabled = false;
        if (!data.Skillshot)
        {
            ability->Target = EntityRefContainer.Of(target);
            return;
        }

        var range = data.GetStatsForLevel(ability).Range;
        if (isJump)
        {
            ability->AbilityResources.EndPosition = ability->Transform2D.Position + aim * range;
            return;
        }
        aim = AimOrFacing(aim, sender);
        ability->AbilityResources.EndPosition = ability->Transform2D.Position + aim.Normalized * range;
        ability->Transform2D.Rotation = MathHelper.RotationFromDirection(aim);
    }

    private static FPVector2 AimOrFacing(FPVector2 aim, Character* sender) =>
        aim != FPVector2.Zero ? aim : MathHelper.DirectionFromRotation(sender->Transform2D.Rotation);
}
