using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Campaign;

/// <summary>Puts a camp with its mobs at a point of the map.</summary>
public sealed unsafe class ForceSpawnCampType : ActionBase
{
    private readonly MapObjectivePoints objectivePointType;
    private readonly int pointIndex;

    public ForceSpawnCampType(CampaignDirectories.BaseAction record)
    {
        (objectivePointType, pointIndex) = (record.ObjectivePointType, record.PointIndex);
        SimulationLog.Info($"Assignment OPT:{objectivePointType}, Index: {pointIndex} ");
    }

    protected override void Execute(Frame frame, Character* hero, CampaignEntity* script)
    {
        var map = frame.Layout;
        switch (objectivePointType)
        {
            case MapObjectivePoints.HealthCampLocations or MapObjectivePoints.BlueMobCampsLocations or MapObjectivePoints.RedMobCampsLocations:
                SpawnAtCampPoint(frame, map.CampPoints[pointIndex]);
                break;
            case MapObjectivePoints.BlueShieldGeneratorLocations:
                Spawn(frame, map.BlueShieldGeneratorLocation, Team.Blue);
                break;
            case MapObjectivePoints.RedShieldGeneratorLocations:
                Spawn(frame, map.RedShieldGeneratorLocation, Team.Red);
                break;
            case MapObjectivePoints.BlueProtectorLocations:
                Spawn(frame, map.BlueProtectorCampsLocation[pointIndex], Team.Blue);
                break;
            case MapObjectivePoints.RedProtectorLocations:
                Spawn(frame, map.RedProtectorCampsLocation[pointIndex], Team.Red);
                break;
            case MapObjectivePoints.BlueNexusLocations:
                Spawn(frame, map.BlueNexusLocation, Team.Blue);
                break;
            case MapObjectivePoints.RedNexusLocations:
                Spawn(frame, map.RedNexusLocation, Team.Red);
                break;
            case MapObjectivePoints.BossCampLocations:
                Spawn(frame, map.BossCampLocation, Team.None);
                break;
        }
    }

    private void SpawnAtCampPoint(Frame frame, CampPoint point)
    {
        SimulationLog.Info($"Spawn a Map Objective Point: {objectivePointType}, Index:{pointIndex}");
        var data = point.CampData.Instance;
        if (data != null)
            Fill(frame, data, data.CreateCamp(frame, point));
    }

    private static void Spawn(Frame frame, ObjectivePoint point, Team team)
    {
        var data = frame.Layout.BasicCampData.Instance;
        if (data != null)
            Fill(frame, data, data.CreateCamp(frame, point, team));
    }

    private static void Fill(Frame frame, CampData data, Camp* camp)
    {
        if (camp != null)
            data.RespawnCamp(frame, camp);
    }
}
