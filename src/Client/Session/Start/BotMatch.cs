using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// Configures a match of six bots, or of one player and five bots, with the loaded content. As in matchmaking, no two bots have
/// the same skin, but a team may have the same hero twice, and bots have no killstreaks.
/// </summary>
public static class BotMatch
{
    private const int Seats = 6;

    /// <summary>Every hero in every skin.</summary>
    public static IEnumerable<HeroData> Heroes => Choosable<HeroData>();

    public static IEnumerable<KillstreakData> Killstreaks => Choosable<KillstreakData>();

    /// <param name="player">The hero of the only human; null for a match of bots.</param>
    /// <param name="tier">A smaller match on the same map, such as "beginner"; null for the full one.</param>
    public static RuntimeConfig Create(int seed, string? mapName = null, HeroData? player = null, string? tier = null)
    {
        var content = AssetDatabase.Current.All.ToArray();
        var map = mapName == null ? First<Map>() : content.OfType<Map>().FirstOrDefault(map => map.Name == mapName)
            ?? throw new ArgumentException($"There is no map '{mapName}', only {string.Join(", ", content.OfType<Map>().Select(map => map.Name))}.");
        var layoutName = tier == null ? $"{map.Name}-layout" : $"{map.Name}-{tier}-layout";
        var layout = content.OfType<MapObjectivePointsData>().FirstOrDefault(layout => layout.Name == layoutName)
            ?? throw new ArgumentException(tier == null
                ? $"There is no layout '{layoutName}'."
                : $"There is no tier '{tier}', only {string.Join(" and ", TiersOf(map))}; without --tier, everything is in the match.");
        var random = new Random(seed);
        var skins = Heroes.Where(skin => skin != player).ToArray();
        random.Shuffle(skins);
        var bots = new RuntimePlayer[Seats];
        var seats = new RuntimePlayer[Seats];
        for (var seat = 0; seat < Seats; seat++)
        {
            var team = seat % 2 == 0 ? Team.Blue : Team.Red;
            bots[seat] = new() { CharacterData = skins[seat % skins.Length], Team = team, Username = $"Bot {seat + 1}", ProfileLevel = 1, actorID = -1 };
            seats[seat] = new();
        }

        var config = new RuntimeConfig
        {
            Seed = seed,
            GameMode = GameMode.Local,
            GameConfigData = First<GameControllerData>(),
            MapObjectivePointsData = layout,
            Map = map,
            isAIEnabled = true,
            aiPlayers = bots,
            Players = seats,
        };
        if (player != null)
            SeatPlayer(config, player, Killstreaks.ElementAtOrDefault(random.Next(Killstreaks.Count())));
        return config;

        T First<T>() where T : AssetObject =>
            content.OfType<T>().FirstOrDefault() ?? throw new ArgumentException($"The content holds no {typeof(T).Name}.");
    }

    /// <summary>Replaces the bot in a seat with a human, who gets its boosts.</summary>
    public static void SeatPlayer(RuntimeConfig config, HeroData hero, KillstreakData? killstreak, int seat = 0) =>
        config.aiPlayers![seat] = config.Players![seat] = new()
        {
            CharacterData = hero,
            KillstreakData = killstreak,
            Team = config.aiPlayers[seat]!.Team,
            Username = "You",
            ProfileLevel = 1,
            ProfileStatBoosts = config.aiPlayers[seat]!.ProfileStatBoosts,
            actorID = seat + 1,
        };

    private static IEnumerable<string> TiersOf(Map map)
    {
        var (start, end) = ($"{map.Name}-", "-layout");
        return AssetDatabase.Current.All.OfType<MapObjectivePointsData>().Select(static layout => layout.Name)
            .Where(name => name.Length > start.Length + end.Length)
            .Where(name => name.StartsWith(start, StringComparison.Ordinal) && name.EndsWith(end, StringComparison.Ordinal))
            .Select(name => name[start.Length..^end.Length]).Order(StringComparer.Ordinal);
    }

    /// <summary>Lessons have heroes and killstreaks of their own, which nobody can choose.</summary>
    private static IEnumerable<T> Choosable<T>() where T : AssetObject =>
        AssetDatabase.Current.All.OfType<T>().Where(static asset => !asset.Name.StartsWith("lesson-", StringComparison.Ordinal));
}
