using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>
/// Draws the skins that bots play in, by the same rule as clients: none twice, and none that a player has chosen. They
/// replace those that a client sends, since it could give its team the strongest heroes and its opponents the weakest.
/// </summary>
internal sealed class BotCast(ServerContent content)
{
    private readonly List<string> _hostsNames = content.TitleData.TryGetValue("BotNames", out var names) ? Json.Read<List<string>>(names) ?? [] : [];

    /// <summary>A client's name for a bot, if the host's list has it or a player could have it; otherwise "Bot".</summary>
    public string NameOf(string? name) => name is not null && _hostsNames.Contains(name) ? name : NameRules.OfBot(name);

    /// <summary>The skin of one of a team's bots, drawn only once, so that nobody can ask again until it suits.</summary>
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

    /// <summary>A client's list of bots, with the right skins, and without anything that others couldn't read or show.</summary>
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
                // The next master repeats the list with more bots, and would be refused if it were too long by then.
                ["Id"] = bot.Find(["Id"])?.Value is string { Length: <= Limits.NameLength } id ? id : null,
                ["Skin"] = SkinOf(index, team, taken),
                ["Team"] = (int)side,
                ["Username"] = NameOf(bot.Find(["Username"])?.Value as string),
            };
        }).ToList<object?>())!;
    }
}

/// <summary>The bots of one team.</summary>
/// <param name="seed">Equal seeds draw equal skins.</param>
internal sealed class TeamBots(int seed)
{
    public int Seed => seed;

    /// <summary>In the order of the bots, as far as they have been drawn.</summary>
    public List<string> Skins { get; } = [];
}
