using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Builds both teams' structures, watches who stands in a heal zone, and acts when a structure falls.</summary>
public sealed unsafe class ObjectivesSystem : DelayedSystem, ISignalOnObjectiveDestroyed
{
    public void OnObjectiveDestroyed(Frame frame, EntityRefCharacter characterRef, EntityRefCharacter killerRef)
    {
        var character = frame.GetCharacter(characterRef);
        switch (character->CharacterData.SubType())
        {
            case CharacterSubType.ShieldGenerator:
                ShieldGeneratorDestroyed(frame, character);
                break;
            case CharacterSubType.Gate:
                frame.Events.OnGateDestroyed(character->Transform2D.Position, character->CharacterStatus.Team);
                break;
            case CharacterSubType.Nexus:
                NexusDestroyed(frame, character);
                break;
        }
    }

    protected override ref bool IsSetup(ref SystemsSetup systems) => ref systems.ObjectivesSetup;

    protected override FP Delay(in SetupDelays delays) => delays.ObjectiveSystemDelay;

    protected override void DelayedInit(Frame frame) => ObjectiveSetup.BuildAll(frame);

    protected override void UpdateRunning(Frame frame)
    {
        var characters = frame.GetAllCharacters();
        while (characters.Next())
            HealZoneCheck(frame.Layout, characters.Current);
    }

    private static void HealZoneCheck(MapObjectivePointsData layout, Character* character)
    {
        var status = &character->CharacterStatus;
        if (status->Team == Team.Red)
            status->InHealZone = layout.RedHealZone.Contains(character->Transform2D.Position);
        else if (status->Team == Team.Blue)
            status->InHealZone = layout.BlueHealZone.Contains(character->Transform2D.Position);
    }

    /// <summary>Without their generator's shield a team's gates and nexus can be attacked.</summary>
    private static void ShieldGeneratorDestroyed(Frame frame, Character* generator)
    {
        var team = generator->CharacterStatus.Team;
        frame.Events.OnShieldGenDestroyed(generator->Transform2D.Position, team);
        if (team == Team.Red)
            frame.Global->ObjectiveController.RedShieldGenRefDestroyed = true;
        else
            frame.Global->ObjectiveController.BlueShieldGenDestroyed = true;

        var characters = frame.GetAllCharacters();
        while (characters.Next())
        {
            var character = characters.Current;
            if (character->CharacterStatus.Team == team && character->CharacterData is GateData or NexusData)
                character->CharacterStatus.CannotBeAttacked = false;
        }
    }

    private static void NexusDestroyed(Frame frame, Character* nexus)
    {
        var team = nexus->CharacterStatus.Team;
        frame.Events.OnNexusDestroyed(nexus->Transform2D.Position, team);
        frame.Signals.OnGameEnded(team.Opponent());
    }
}
