using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Founds the camps of the match, and brings them back some time after their capture.</summary>
public sealed unsafe class CampSystem : DelayedSystem
{
    /// <summary>How near a hero has to come to take a camp without mobs.</summary>
    private const int CaptureDistance = 5;

    protected override ref bool IsSetup(ref SystemsSetup systems) => ref systems.CampsSetup;

    protected override FP Delay(in SetupDelays delays) => delays.CampSystemDelay;

    protected override void DelayedInit(Frame frame) => CampSetup.FoundAll(frame);

    protected override void UpdateRunning(Frame frame)
    {
        var hasCampMobs = frame.Global->GameController.SpawnConfig!.CheckEnabled(CharacterSubType.CampMob);
        var camps = frame.GetAllCamps();
        while (camps.Next())
        {
            var camp = camps.Current;
            var data = camp->CampData;
            if (camp->CampStatus.IsDead && data.GetStatsForLevel(camp).canRespawn)
            {
                if (camp->CampStatus.RespawnTimer > 0)
                    camp->CampStatus.RespawnTimer -= frame.DeltaTime;
                else
                    data.RespawnCamp(frame, camp);
            }
            else if (!hasCampMobs && data.Type() == CharacterSubType.CampMob)
                CaptureByPresence(frame, camp, data);
        }
    }

    private static void CaptureByPresence(Frame frame, Camp* camp, CampData data)
    {
        var characters = frame.GetAllCharacters();
        while (characters.Next() && !camp->CampStatus.IsDead)
        {
            var hero = characters.Current;
            if (hero->CharacterData.Type() == CharacterType.Hero
                && FPVector2.Distance(hero->Transform2D.Position, camp->Transform2D.Position) < CaptureDistance)
                data.OnCampMobDeath(frame, camp, hero);
        }
    }
}
