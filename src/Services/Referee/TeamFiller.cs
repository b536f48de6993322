using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>
/// Sees that both teams of a matched room have three heroes. Each client takes the bots from a list that the room's master has
/// written, and would lose the match by one that is wrong.
/// </summary>
internal sealed class TeamFiller(ServerContent content)
{
    public const int TeamSize = 3;

    private const string NamelessBot = "Bot";

    private readonly string[] _heroes = [.. content.MatchAssets.All.OfType<HeroData>().Select(hero => hero.Guid).Where(hero => content.HeroOf(hero) == hero)];

    public void Fill(RuntimeConfig config)
    {
        var seats = config.aiPlayers ??= [.. config.Players ?? []];
        for (var seat = 0; seat < seats.Length; seat++)
        {
            if (!IsBot(seats[seat]))
                continue;
            seats[seat].KillstreakData = default;
            if (!CanPlay(seats[seat]) || seats.Count(other => IsIn(other, seats[seat].Team)) > TeamSize)
                seats[seat] = null!;
        }
        foreach (var team in (Team[])[Team.Red, Team.Blue])
            for (var missing = TeamSize - seats.Count(seat => IsIn(seat, team)); missing > 0; missing--)
                if (Array.FindIndex(seats, seat => !ConfigurationCheck.HasHero(seat)) is var free and >= 0)
                    seats[free] = new() { CharacterData = new() { Guid = HeroFor(team, seats) }, Team = team, Username = NamelessBot, actorID = -1 };
    }

    private static bool IsBot(RuntimePlayer? seat) => ConfigurationCheck.HasHero(seat) && seat!.actorID <= 0;

    private static bool IsIn(RuntimePlayer? seat, Team team) => ConfigurationCheck.HasHero(seat) && seat!.Team == team;

    private bool CanPlay(RuntimePlayer bot) =>
        bot is { PlayerType: PlayerType.Competitor, Team: Team.Red or Team.Blue } && content.HeroOf(bot.CharacterData.Guid!) is not null;

    private string HeroFor(Team team, RuntimePlayer?[] seats) =>
        _heroes.First(hero => !seats.Any(seat => IsIn(seat, team) && content.HeroOf(seat!.CharacterData.Guid!) == hero));
}
