namespace Thornmaw.Simulation;

public sealed unsafe partial class AbilitySystem
{
    public void OnTriggerDynamic(Frame frame, DynamicCollisionInfo info)
    {
        var ability = frame.GetAbility(info.EntityA);
        var struck = frame.GetCharacter(info.EntityB);
        if (ability == null)
        {
            ability = frame.GetAbility(info.EntityB);
            struck = frame.GetCharacter(info.EntityA);
        }
        if (ability == null || struck == null || ability->AbilityData is not { } data || frame.IsDestroyed(ability->EntityRef))
            return;

        var sender = frame.GetCharacter(ability->Sender);
        if (sender == null)
            return;
        if (struck == sender)
        {
            if (data is AOEAbilityData { CanHitSelf: true })
                Hit(frame, ability, data, struck);
            return;
        }

        var isEnemy = struck->CharacterStatus.Team != sender->CharacterStatus.Team;
        switch (data.Type())
        {
            case AbilityType.AOE:
                break;
            case AbilityType.Projectile:
                if (isEnemy)
                    data.AbilityDestroyed(frame, ability);
                break;
            case AbilityType.Movement:
                if (isEnemy)
                {
                    frame.Events.OnMoveAbilityConsumed(sender->EntityRef, ability->EntityRef);
                    ReleaseSender(sender, data);
                    data.AbilityDestroyed(frame, ability);
                }
                break;
            default:
                return;
        }
        Hit(frame, ability, data, struck);
    }

    /// <summary>A projectile ends at a wall. Charges and jumps look ahead for walls, and other abilities ignore them.</summary>
    public void OnTriggerStatic(Frame frame, StaticCollisionInfo info)
    {
        var ability = frame.GetAbility(info.Entity);
        if (ability == null || ability->AbilityData is not ProjectileAbilityData data || frame.IsDestroyed(ability->EntityRef))
            return;
        data.AbilityHit(frame, ability->EntityRef, EntityRef.None);
        data.AbilityDestroyed(frame, ability);
    }
}
