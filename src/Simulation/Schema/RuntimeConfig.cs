using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Everything that a match starts from, equal on every machine.</summary>
public sealed class RuntimeConfig
{
    public int Seed;
    public GameMode GameMode;

    /// <summary>The recorded input, when the match is a replay.</summary>
    public IReplayProvider? Replay;

    public GameControllerDataLink GameConfigData;
    public MapObjectivePointsDataLink MapObjectivePointsData;
    public CustomAIGameDataLink CustomAIGameData;

    /// <summary>Bots fill the seats that no human takes.</summary>
    public bool isAIEnabled;

    /// <summary>The match is the scripted tutorial.</summary>
    public bool isCampaignEnabled;

    public bool hasChallengeProgress;

    /// <summary>The client has shown the tutorial's animation. The script resets the flag before the next one.</summary>
    public bool isAnimationComplete;

    public CampaignDataLink CampaignData;

    /// <summary>Every seat, humans and bots alike; null where the bots have run out.</summary>
    public RuntimePlayer[]? aiPlayers;

    public bool SkipIntro;
    public MapLink Map;

    /// <summary>The human seats; a bot's seat holds an entry without a character.</summary>
    public RuntimePlayer[]? Players;

    public int MaxPlayers => Players?.Length ?? 0;

    /// <summary>False in the lowest tier, which has no killstreaks whatever its players have chosen.</summary>
    public bool HasKillstreaks => MapObjectivePointsData.Instance?.SpawnConfig.Instance is { KillstreaksEnabled: true };

    /// <summary>
    /// For each seat the number of the member in the relay room that plays there; 0 for bots and watchers. It is fixed
    /// with the configuration, so a player who leaves the room later doesn't shift the others' inputs.
    /// </summary>
    public int[] GetActors()
    {
        var actors = new int[MaxPlayers];
        for (var seat = 0; seat < actors.Length; seat++)
        {
            if ((aiPlayers ?? Players)?.ElementAtOrDefault(seat) is { PlayerType: PlayerType.Competitor } player)
                actors[seat] = int.Max(player.actorID, 0);
        }
        return actors;
    }

    /// <summary>A text's hash, the same in every process unlike the runtime's own; 0 for no text.</summary>
    public static int StringHashCode(string? text)
    {
        var hash = 0;
        foreach (var letter in text ?? "")
            hash = unchecked(hash * 31 + letter);
        return hash;
    }

    /// <summary>Equal configurations give equal values on every machine, which is what reports compare.</summary>
    public override int GetHashCode()
    {
        var hash = new ValueHash();
        hash.Add(Seed);
        hash.Add(Map.Guid);
        hash.Add(MaxPlayers);
        hash.Add((int)GameMode);
        hash.Add(GameConfigData.Guid);
        hash.Add(MapObjectivePointsData.Guid);
        hash.Add(CustomAIGameData.Guid);
        hash.Add(isAIEnabled);
        hash.Add(isCampaignEnabled);
        hash.Add(hasChallengeProgress);
        hash.Add(SkipIntro);
        hash.Add(CampaignData.Guid);
        foreach (var player in aiPlayers ?? [])
            player?.AddTo(ref hash);
        foreach (var player in Players ?? [])
            player?.AddTo(ref hash);
        return hash.Value;
    }
}
