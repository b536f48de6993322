namespace Thornmaw.Simulation;

/// <summary>An ordinary camp in the jungle. In a match without camp mobs, heroes capture it by walking up to it.</summary>
public sealed unsafe class BasicCamp : GroupCamp
{
    public override CharacterSubType Type() => CharacterSubType.CampMob;

    public override void RespawnCamp(Frame frame, Camp* camp)
    {
        if (frame.Global->GameController.SpawnConfig!.CheckEnabled(CharacterSubType.CampMob))
            base.RespawnCamp(frame, camp);
        else
            Reopen(frame, camp);
    }
}
