using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

public sealed unsafe partial class AbilitySystem
{
    private void UpdateAbilities(Frame frame)
    {
        var abilities = frame.GetAllAbilities();
        while (abilities.Next())
        {
            var ability = abilities.Current;
            // An ability that struck something in this tick's physics step is only waiting to be cleared away.
            if (ability->AbilityData is { } data && data.Type() != AbilityType.Killstreak && !frame.IsDestroyed(ability->EntityRef))
                UpdateAbility(frame, ability, data);
        }
    }

    private static void UpdateAbility(Frame frame, Ability* ability, AbilityData data)
    {
        var sender = frame.GetCharacter(ability->Sender);
        var target = frame.GetCharacter(ability->Target);
        var hasLostTarget = !ability->Target.IsNull && target == null;
        var hasLostUser = sender == null || (data.Type() == AbilityType.Movement && sender->CharacterStatus.IsDead);
        if (hasLostTarget || hasLostUser)
        {
            ReleaseSender(sender, data);
            data.AbilityDestroyed(frame, ability);
            return;
        }

        if (!ability->AbilityResources.HasTriggered)
        {
            if (ability->AbilityResources.Timer >= data.AttackSequenceData.RampUpDuration)
                data.AbilityAction(frame, ability, null);
            else
                ability->AbilityResources.Timer += frame.DeltaTime;
            return;
        }

        switch (data)
        {
            case MeleeAbilityData:
                if (target != null)
                    Hit(frame, ability, data, target);
                data.AbilityDestroyed(frame, ability);
                break;
            case ProjectileAbilityData projectile when target != null:
                FollowTarget(frame, ability, projectile, target);
                break;
            case ProjectileAbilityData projectile:
                FlyStraight(frame, ability, projectile, sender);
                break;
            case AOEAbilityData area:
                if (ability->AbilityResources.Timer >= area.GetAOEStatsForLevel(ability).DamageDuration)
                    data.AbilityDestroyed(frame, ability);
                else
                    ability->AbilityResources.Timer += frame.DeltaTime;
                break;
            case MovementAbilityData movement:
                CarrySender(frame, ability, movement, sender, target);
                break;
        }
    }

    private static void Hit(Frame frame, Ability* ability, AbilityData data, Character* struck)
    {
        data.AbilityHit(frame, ability->EntityRef, struck->EntityRef);
        frame.Signals.OnCharacterHit(struck->EntityRef, ability->EntityRef);
    }

    private static void FollowTarget(Frame frame, Ability* ability, ProjectileAbilityData data, Character* target)
    {
        var way = target->Transform2D.Position - ability->Transform2D.Position;
        var distance = way.Magnitude;
        var step = data.GetProjectileStatsForLevel(ability).Speed * frame.DeltaTime;
        if (distance <= step)
        {
            // A shot without a circle has no radius to come within, so it strikes as soon as it can reach its target.
            var radius = data.GetStatsForLevel(ability).ShapeConfig?.CircleRadius ?? 0;
            if (distance < radius || radius <= 0)
            {
                Hit(frame, ability, data, target);
                data.AbilityDestroyed(frame, ability);
                return;
            }
        }
        else
            way = way.Normalized * step;

        ability->Transform2D.Position += way;
        var ahead = target->Transform2D.Position - ability->Transform2D.Position;
        if (ahead != FPVector2.Zero)
            ability->Transform2D.Rotation = MathHelper.RotationFromDirection(ahead.Normalized);
    }

    private static void FlyStraight(Frame frame, Ability* ability, ProjectileAbilityData data, Character* sender)
    {
        if (ability->AbilityResources.Timer > data.GetStatsForLevel(ability).Range + TargetingHelper.Radius(sender))
        {
            data.AbilityDestroyed(frame, ability);
            return;
        }
        var step = ability->DynamicBody.Velocity * frame.DeltaTime;
        ability->Transform2D.Position += step;
        ability->AbilityResources.Timer += step.Magnitude;
    }
}
