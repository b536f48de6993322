using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>
/// Draws whom bots play, by the rule that clients follow: no skin twice, and none that a player has chosen. What a client says of its
/// bots is corrected by it, or one would give itself the strongest heroes and its opponents the weakest.
/// </summary>
internal sealed class BotCast(ServerContent content)
{
    private readonly List<string> _hostsNames = content.TitleData.TryGetValue("BotNames", out var names) ? Json.Read<List<string>>(names) ?? [] : [];

    /// <summary>What a client calls a bot, as far as the host or a player could have called it so.</summary>
    public string NameOf(string? name) => name is not null && _hostsNames.Contains(name) ? name : NameRules.OfBot(name);

    /// <summary>The skin of one of a team's bots. Once drawn it stays: somebody would ask again until it suits.</summary>
    /// <param name="taken">The skins of others.</param>
    public string SkinOf(int bot, TeamBots team, IEnumerable<string?> taken)
    {
        while (team.Skins.Count <= bot)
        {
            string[] skins = [.. content.MatchAssets.All.OfType<HeroData>().Select(skin => skin.Guid!).Where(skin => content.HeroOf(skin) is not null)];
            new Random(unchecked(team.Seed * 31 + team.Skins.Count)).Shuffle(skins);
            team.Skins.Add(Array.Find(skins, skin => !team.Skins.Contains(skin) && !taken.Contains(skin)) ?? skins[0]);
        }
        return team.Skins[bot];
    }

    /// <summary>A list of bots as clients write it, with the right skins, and with nothing in it that another client couldn't read or show.</summary>
    public DataNode Correct(DataNode bots, Func<RelayTeam, TeamBots> teamOf, IEnumerable<string?> taken)
    {
        var counts = new Dictionary<TeamBots, int>();
        return DataNode.FromValue(bots.Children.Values.Select(bot =>
        {
            var side = bot.Find(["Team"])?.Value is (long)RelayTeam.Blue ? RelayTeam.Blue : RelayTeam.Red;
            var team = teamOf(side);
            var index = counts[team] = counts.GetValueOrDefault(team, -1) + 1;
            return new Dictionary<string, object?>
            {
                ["Id"] = bot.Find(["Id"])?.Value as string,
                ["Skin"] = SkinOf(index, team, taken),
                ["Team"] = (int)side,
                ["Username"] = NameOf(bot.Find(["Username"])?.Value as string),
            };
        }).ToList<object?>())!;
    }
}

/// <summary>The bots of one team.</summary>
/// <param name="seed">Draws the same skins again.</param>
internal sealed class TeamBots(int seed)
{
    public int Seed => seed;

    /// <summary>In the bots' order, as far as they have been drawn.</summary>
    public List<string> Skins { get; } = [];
}
