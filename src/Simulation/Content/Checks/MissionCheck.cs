using static Thornmaw.Simulation.Campaign.CampaignDirectories;

namespace Thornmaw.Simulation.Content;

/// <summary>Missions compile, have a player, and ask only for places that their map has.</summary>
internal static class MissionCheck
{
    public static void Run(CampaignData mission, ContentCheck.Report report)
    {
        try
        {
            mission.CompileCampaign();
        }
        catch (InvalidDataException mistake)
        {
            report.Add(mission, nameof(mission.allQualifiers), mistake.Message);
        }

        report.Require(mission.Players is [{ CharacterData.Instance: HeroData }, ..], mission, nameof(mission.Players), "the first one has to be a hero");
        if (mission.Layout.Instance is not { } layout)
        {
            report.Add(mission, nameof(mission.Layout), "a mission needs a layout");
            return;
        }

        foreach (var (step, qualifier) in mission.allQualifiers.Index())
        {
            foreach (var (index, action) in qualifier.actions.Index())
            {
                if (action.type == ActionType.ForceSpawnCampType && FindMissingPlace(action, layout) is { } reason)
                    report.Add(mission, $"{nameof(mission.allQualifiers)}[{step}].actions[{index}]", $"the node {action.type} of step {step} {reason}");
            }
        }
    }

    private static string? FindMissingPlace(BaseAction spawn, MapObjectivePointsData layout)
    {
        var places = spawn.ObjectivePointType switch
        {
            MapObjectivePoints.HealthCampLocations or MapObjectivePoints.BlueMobCampsLocations or MapObjectivePoints.RedMobCampsLocations =>
                layout.CampPoints.Length,
            MapObjectivePoints.BlueProtectorLocations => layout.BlueProtectorCampsLocation.Length,
            MapObjectivePoints.RedProtectorLocations => layout.RedProtectorCampsLocation.Length,
            MapObjectivePoints.BlueSpawnPointLocations or MapObjectivePoints.RedSpawnPointLocations => 0,
            _ => (int?)null,
        };
        return spawn.PointIndex < 0 || spawn.PointIndex >= places
            ? $"asks for {spawn.ObjectivePointType} with Index {spawn.PointIndex}, but '{layout.Name}' has {places} such places for a camp"
            : null;
    }
}
