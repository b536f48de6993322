using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Puts a match of six bots together out of the loaded content, or of five and whoever sits here.</summary>
public static class BotMatch
{
    private const int Seats = 6;

    /// <param name="player">The hero of the one human; nothing lets bots play alone.</param>
    /// <param name="tier">A smaller match on the same map, such as "beginner"; nothing has everything in it.</param>
    public static RuntimeConfig Create(int seed, string? mapName = null, HeroData? player = null, string? tier = null)
    {
        var content = AssetDatabase.Current.All.ToArray();
        var map = mapName == null ? First<Map>() : content.OfType<Map>().FirstOrDefault(map => map.Name == mapName)
            ?? throw new ArgumentException($"There is no map '{mapName}', only {string.Join(", ", content.OfType<Map>().Select(map => map.Name))}.");
        var layoutName = tier == null ? $"{map.Name}-layout" : $"{map.Name}-{tier}-layout";
        var layout = content.OfType<MapObjectivePointsData>().FirstOrDefault(layout => layout.Name == layoutName)
            ?? throw new ArgumentException($"There is no layout '{layoutName}'.");
        var heroes = content.OfType<HeroData>().ToArray();
        // Lessons have killstreaks that nobody can choose.
        var killstreaks = content.OfType<KillstreakData>()
            .Where(static killstreak => !killstreak.Name.StartsWith("lesson-", StringComparison.Ordinal)).ToArray();
        var random = new Random(seed);
        var bots = new RuntimePlayer[Seats];
        // Skins of one hero share their attack. No team has a hero twice.
        var taken = new HashSet<(Team Team, string? Attack)> { (Team.Blue, player?.BasicAbility.Guid) };
        var seats = new RuntimePlayer[Seats];
        for (var seat = 0; seat < Seats; seat++)
        {
            var killstreak = killstreaks.Length > 0 ? killstreaks[random.Next(killstreaks.Length)] : null;
            var team = seat % 2 == 0 ? Team.Blue : Team.Red;
            var free = heroes.Where(hero => !taken.Contains((team, hero.BasicAbility.Guid))).DefaultIfEmpty(heroes[0]).ToArray();
            var chosen = free[random.Next(free.Length)];
            taken.Add((team, chosen.BasicAbility.Guid));
            bots[seat] = new RuntimePlayer
            {
                CharacterData = chosen,
                KillstreakData = killstreak,
                Team = team,
                Username = $"Bot {seat + 1}",
                actorID = -1,
            };
            seats[seat] = new RuntimePlayer { KillstreakData = killstreak, Team = team, actorID = -1 };
        }
        if (player != null)
        {
            bots[0] = seats[0] = new()
            {
                CharacterData = player,
                KillstreakData = seats[0].KillstreakData,
                Team = Team.Blue,
                Username = "You",
                actorID = 1,
            };
        }

        return new RuntimeConfig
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

        T First<T>() where T : AssetObject =>
            content.OfType<T>().FirstOrDefault() ?? throw new ArgumentException($"The content holds no {typeof(T).Name}.");
    }
}
