using static Thornmaw.Simulation.Campaign.CampaignDirectories;

namespace Thornmaw.Simulation.Content;

/// <summary>Missions compile, have a player, ask only for places that their map has, and wait for nothing that can't come.</summary>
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

        var ways = layout.PathfindingData.Instance is { Nodes.Length: > 0 } paths ? new WayCheck(layout, paths, report) : null;
        var start = layout.GetTeamSpawnPoint(0, mission.Players.FirstOrDefault()?.Team ?? Team.Blue).Position;
        var done = new HashSet<ActionType>();
        foreach (var (step, qualifier) in mission.allQualifiers.Index())
        {
            foreach (var scorer in qualifier.scorers)
                if (CausesOf(scorer.type) is { Length: > 0 } causes && !causes.Any(done.Contains))
                    report.Add(mission, $"{nameof(mission.allQualifiers)}[{step}].scorers",
                        $"step {step} waits for ever: {scorer.type} needs a {string.Join(" or ", causes)} in a step before it");
            foreach (var (index, action) in qualifier.actions.Index())
            {
                var reason = action.type switch
                {
                    ActionType.ForceSpawnCampType => FindMissingPlace(action, layout),
                    ActionType.SetMovementTargetLocation => ways?.ExplainStand(start, action.position) is { } way ? $"leads astray: {way}" : null,
                    _ => null,
                };
                if (reason is not null)
                    report.Add(mission, $"{nameof(mission.allQualifiers)}[{step}].actions[{index}]", $"the node {action.type} of step {step} {reason}");
                done.Add(action.type);
            }
        }
    }

    /// <summary>What makes a condition come true; one of them is enough.</summary>
    private static ActionType[] CausesOf(ScorerType condition) => condition switch
    {
        ScorerType.WaitForContinue => [ActionType.SetWaitForContinue, ActionType.SetWaitForAnyInput, ActionType.GrantReward],
        ScorerType.WaitToReachLocation or ScorerType.WaitToReachLight => [ActionType.SetMovementTargetLocation],
        ScorerType.WaitForAnimationContinue => [ActionType.StartAnimation],
        _ => [],
    };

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
