using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Campaign;

/// <summary>Which character <see cref="SetKillTarget"/> marks.</summary>
public enum KillTargetType
{
    None = 0,

    /// <summary>What the hero would attack now.</summary>
    Closest = 1,

    /// <summary>The enemy structure whose turn it is. In a mission that uses this, each is shielded until it is marked.</summary>
    NextStructure = 2,

    /// <summary>What the hero would attack now; with nothing in view, the nearest mob that is left.</summary>
    NextMob = 3,
}

/// <summary>Marks the character to defeat, if there is one.</summary>
public sealed unsafe class SetKillTarget(CampaignDirectories.BaseAction record) : ActionBase
{
    private readonly KillTargetType targetType = record.killTargetType;

    protected override void Execute(Frame frame, Character* hero, CampaignEntity* script)
    {
        var target = targetType switch
        {
            KillTargetType.Closest => frame.GetCharacter(TargetingHelper.GetTarget(frame, hero)),
            KillTargetType.NextStructure => OpenNextStructure(frame, hero),
            KillTargetType.NextMob => FindNextMob(frame, hero),
            _ => null,
        };
        if (target == null)
            return;
        script->CampaignStatus.targetCharacter = target->EntityRef;
        frame.Events.OnSetCharacterTarget(target->EntityRef);
        frame.Events.OnShowBarsUI();
    }

    /// <summary>Falls back on mobs out of sight: one may have just appeared, or the player may have lured it away.</summary>
    private static Character* FindNextMob(Frame frame, Character* hero)
    {
        var closest = frame.GetCharacter(TargetingHelper.GetTarget(frame, hero));
        if (closest != null)
            return closest;
        var all = frame.GetAllCharacters();
        while (all.Next())
        {
            var other = all.Current;
            if (other->CharacterData.SubType() == CharacterSubType.CampMob
                && TargetingHelper.IsAttackable(hero, other)
                && (closest == null || DistanceSquared(hero, other) < DistanceSquared(hero, closest)))
                closest = other;
        }
        return closest;
    }

    private static Character* OpenNextStructure(Frame frame, Character* hero)
    {
        if (!AI.ObjectiveChain.TryGetNext(frame, hero->CharacterStatus.Team, out var objective))
            return null;
        objective.Structure->CharacterStatus.CannotBeAttacked = false;
        return objective.Structure;
    }

    private static FP DistanceSquared(Character* one, Character* other) =>
        FPVector2.DistanceSquared(one->Transform2D.Position, other->Transform2D.Position);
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
