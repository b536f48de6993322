using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// Puts a match of six bots together out of the loaded content, or of five and whoever sits here. Bots are dealt as matchmaking
/// deals them: no skin twice, so a team may have a hero twice, and no killstreaks.
/// </summary>
public static class BotMatch
{
    private const int Seats = 6;

    /// <summary>Every hero in every skin.</summary>
    public static IEnumerable<HeroData> Heroes => Choosable<HeroData>();

    public static IEnumerable<KillstreakData> Killstreaks => Choosable<KillstreakData>();

    /// <param name="player">The hero of the one human; nothing lets bots play alone.</param>
    /// <param name="tier">A smaller match on the same map, such as "beginner"; nothing has everything in it.</param>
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

    /// <summary>Gives a seat, the first one if not told otherwise, to a human in place of its bot.</summary>
    public static void SeatPlayer(RuntimeConfig config, HeroData hero, KillstreakData? killstreak, int seat = 0) =>
        config.aiPlayers![seat] = config.Players![seat] = new()
        {
            CharacterData = hero,
            KillstreakData = killstreak,
            Team = config.aiPlayers[seat]!.Team,
            Username = "You",
            ProfileLevel = 1,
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
