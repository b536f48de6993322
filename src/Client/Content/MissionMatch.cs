using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Puts the match of a tutorial mission together.</summary>
public static class MissionMatch
{
    public static RuntimeConfig Create(CampaignData mission, int seed) => new()
    {
        Seed = seed,
        GameMode = GameMode.Local,
        GameConfigData = AssetDatabase.Current.All.OfType<GameControllerData>().First(),
        Map = mission.Map,
        MapObjectivePointsData = mission.Layout,
        isAIEnabled = mission.Players.Length > 1,
        isCampaignEnabled = true,
        hasChallengeProgress = true,
        CampaignData = mission,
        Players = mission.Players,
        aiPlayers = mission.Players,
    };
}
