using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>
/// Makes sure that both teams of a matched room have three heroes, and that the bots are those that the room was shown.
/// Clients take them from a list that the room's master writes, and give up the match when an entry is wrong.
/// </summary>
internal sealed class TeamFiller(ServerContent content)
{
    public const int TeamSize = 3;

    private readonly BotCast _cast = new(content);

    public void Fill(RuntimeConfig config, Room room)
    {
        var seats = config.aiPlayers ??= [.. config.Players ?? []];
        // Surplus bots are removed from the end: the room's list may still have one for the seat of a player who came later.
        for (var seat = seats.Length - 1; seat >= 0; seat--)
            if (IsBot(seats[seat]) && (!CanPlay(seats[seat]) || seats.Count(other => IsIn(other, seats[seat].Team)) > TeamSize))
                seats[seat] = null!;
        foreach (var (team, bots) in ((Team, TeamBots)[])[(Team.Red, room.Bots[RelayTeam.Red]), (Team.Blue, room.Bots[RelayTeam.Blue])])
        {
            var index = 0;
            foreach (var bot in seats.Where(seat => IsBot(seat) && seat.Team == team))
                (bot.CharacterData, bot.KillstreakData, bot.Username) = (NextHero(), default, _cast.NameOf(bot.Username));
            for (var missing = TeamSize - seats.Count(seat => IsIn(seat, team)); missing > 0; missing--)
                if (Array.FindIndex(seats, seat => !ConfigurationCheck.HasHero(seat)) is var free and >= 0)
                    seats[free] = new() { CharacterData = NextHero(), Team = team, Username = NameRules.OfBot(null), actorID = -1 };

            CharacterDataLink NextHero() => new() { Guid = _cast.SkinOf(index++, bots, room.TakenSkins) };
        }
    }

    private static bool IsBot(RuntimePlayer? seat) => ConfigurationCheck.HasHero(seat) && seat!.actorID <= 0;

    private static bool IsIn(RuntimePlayer? seat, Team team) => ConfigurationCheck.HasHero(seat) && seat!.Team == team;

    private static bool CanPlay(RuntimePlayer bot) => bot is { PlayerType: PlayerType.Competitor, Team: Team.Red or Team.Blue };
}
