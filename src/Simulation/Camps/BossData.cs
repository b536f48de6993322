namespace Thornmaw.Simulation;

/// <summary>The tamed boss, which fights for whoever captured its lair last.</summary>
public sealed unsafe class BossData : CharacterData
{
    public override CharacterType Type() => CharacterType.Objective;

    public override CharacterSubType SubType() => CharacterSubType.Boss;

    public override bool CanRespawn() => false;

    public override Character* CreateCharacter(Frame frame, Team team)
    {
        var boss = CreateFighter(frame, team, Layers.MobLayer(team));
        if (boss == null)
            return null;
        boss->Owner.IsNull = true;
        frame.Global->ObjectiveController.CapturedBoss = boss->EntityRef;
        frame.Events.OnCharacterRespawn(boss->EntityRef);
        return boss;
    }

    public override void CharacterDeath(Frame frame, Character* boss, EntityRefCharacter killer, AbilityData? ability)
    {
        base.CharacterDeath(frame, boss, killer, ability);
        boss->DynamicBody.Enabled = false;
    }

    public override EntityRefContainer GetSquadRef(Frame frame, Character* boss) => boss->EntityRef;
}
