namespace Thornmaw.Simulation.Campaign;

/// <summary>Which character <see cref="SetKillTarget"/> marks.</summary>
public enum KillTargetType
{
    None = 0,
    Closest = 1,
}

/// <summary>Marks what the hero would attack now as the character to defeat.</summary>
public sealed unsafe class SetKillTarget(KillTargetType targetType) : ActionBase
{
    protected override void Execute(Frame frame, Character* hero, CampaignEntity* script)
    {
        if (targetType != KillTargetType.Closest)
            return;
        var target = TargetingHelper.GetTarget(frame, hero);
        if (target.IsNull)
            return;
        script->CampaignStatus.targetCharacter = target;
        frame.Events.OnSetCharacterTarget(target.Ref);
        frame.Events.OnShowBarsUI();
    }
}

public sealed unsafe class ResetKillTarget : ActionBase
{
    protected override void Execute(Frame frame, Character* hero, CampaignEntity* script)
    {
        var target = frame.GetCharacter(script->CampaignStatus.targetCharacter);
        if (target == null)
            return;
        script->CampaignStatus.targetCharacter.IsNull = true;
        frame.Events.OnRemoveCharacterTarget(target->EntityRef);
        frame.Events.OnHideBarsUI();
    }
}

/// <summary>Brings the marked mob's camp back without delay.</summary>
public sealed unsafe class ForceRespawn_TargetCamp : ActionBase
{
    protected override void Execute(Frame frame, Character* hero, CampaignEntity* script)
    {
        var target = frame.GetCharacter(script->CampaignStatus.targetCharacter);
        var camp = target == null ? null : frame.GetCamp(target->Owner);
        if (camp != null)
            camp->CampStatus.RespawnTimer = 0;
    }
}
