using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>Checks the match configuration that a room's master sends, and corrects what the server knows better.</summary>
internal sealed class ConfigurationCheck(ServerContent content, Func<int> drawSeed)
{
    private readonly TeamFiller _filler = new(content);

    private bool CanBeFilled => content.TitleData.GetValueOrDefault("IsAIEnabled") == "true";

    /// <summary>Refuses a configuration that can't be played, or that seats somebody else than the room's players.</summary>
    public RuntimeConfig Read(StartMatch request, Room room)
    {
        RuntimeConfig config;
        try
        {
            config = PublishedConfiguration.Read(request.Configuration, new() { GameMode = GameMode.Multiplayer });
        }
        catch (InvalidDataException)
        {
            throw Refusal("It can't be read.");
        }
        if (config.isCampaignEnabled)
            throw Refusal("A mission is played on one machine.");
        Require<Map>(config.Map.Guid);
        Require<MapObjectivePointsData>(config.MapObjectivePointsData.Guid);
        Require<GameControllerData>(config.GameConfigData.Guid);
        RequireIfNamed<CustomAIGameData>(config.CustomAIGameData.Guid);
        var isFilled = room.Matched is not null && CanBeFilled;
        if (room.Matched is not null)
            config.isAIEnabled = isFilled;
        if (isFilled)
            _filler.Fill(config, room);
        CheckSeats(config, request.Actors);
        CheckPlayers(config, room);
        foreach (var member in room.Active.Where(member => !member.IsSpectator && member.Team != RelayTeam.None))
            if (!config.Players!.Any(player => HasHero(player) && player.actorID == member.Actor))
                Seat(config, member);
        config.Seed = room.Matched is null ? drawSeed() : room.Options.CustomRoomProperties[RoomKeys.Seed] as int? ?? 0;
        if (isFilled && !IsFairMatch(config))
            throw Refusal("The teams are not full, or the arena is a lesson's.");
        return config;
    }

    /// <summary>Whether the match can earn anything: full teams, as far as there are bots, in an arena that is no lesson's.</summary>
    public bool IsFairMatch(RuntimeConfig config)
    {
        var heroes = config.Players!
            .Select((human, seat) => HasHero(human) ? human : config.isAIEnabled ? config.aiPlayers?[seat] : null)
            .Where(HasHero).ToList();
        var blue = Math.Min(heroes.Count(hero => hero!.Team == Team.Blue), TeamFiller.TeamSize);
        var red = Math.Min(heroes.Count(hero => hero!.Team == Team.Red), TeamFiller.TeamSize);
        return (CanBeFilled ? blue + red == TeamFiller.TeamSize * 2 : blue > 0 && red > 0)
            && config.MapObjectivePointsData.Guid!.StartsWith(config.Map.Guid!, StringComparison.Ordinal)
            && !content.MatchAssets.All.OfType<CampaignData>().Any(mission => mission.Map.Guid == config.Map.Guid);
    }

    public static bool HasHero(RuntimePlayer? seat) => !string.IsNullOrEmpty(seat?.CharacterData.Guid);

    private void CheckSeats(RuntimeConfig config, int[] actors)
    {
        var (players, roster) = (config.Players ?? [], config.aiPlayers ?? config.Players ?? []);
        if (players.Length > Globals.inputSize || roster.Length != players.Length || !config.GetActors().SequenceEqual(actors))
            throw Refusal("Its seats are not those of the table of players.");
        if (actors.Where(actor => actor > 0).CountBy(actor => actor).Any(seats => seats.Value > 1))
            throw Refusal("A player has two seats.");
        for (var seat = 0; seat < players.Length; seat++)
            if (HasHero(players[seat]) ? actors[seat] <= 0 || players[seat].actorID != actors[seat] : roster[seat]?.actorID > 0)
                throw Refusal($"Its two lists disagree about seat {seat}.");
        if (players.Concat(roster).Any(player => HasHero(player) && player.PlayerType != PlayerType.Competitor))
            throw Refusal("Nobody who watches has a seat.");
        if (players.Where(HasHero).CountBy(player => player.Team).Any(team => team.Value > TeamFiller.TeamSize))
            throw Refusal($"A team has more than {TeamFiller.TeamSize} players.");
        if (players.Concat(roster).Any(player => HasHero(player) && player.Team is not (Team.Blue or Team.Red)))
            throw Refusal("A hero is in no team.");
        // Only bots are checked: the outfitter corrects a player's skin, which may have been withdrawn since it was chosen.
        foreach (var (seat, bot) in roster.Index())
        {
            if (HasHero(players[seat]) || !HasHero(bot))
                continue;
            Require<HeroData>(bot.CharacterData.Guid);
            if (content.HeroOf(bot.CharacterData.Guid!) is null)
                throw Refusal($"'{bot.CharacterData.Guid}' is no skin that a player can own.");
        }
    }

    private static void CheckPlayers(RuntimeConfig config, Room room)
    {
        foreach (var player in config.Players!.Where(HasHero))
        {
            if (room.MemberOf(player.actorID) is not { IsSpectator: false } member)
                throw Refusal($"The room has no player {player.actorID}.");
            // Matchmaking's word counts, since a master who never took a side could play for either.
            var team = room.Matched?.GetValueOrDefault(member.Account) ?? member.Team;
            if (team != RelayTeam.None && (team == RelayTeam.Blue) != (player.Team == Team.Blue))
                throw Refusal($"Player {player.actorID} belongs to the other team.");
        }
    }

    /// <summary>Gives a player in the room the seat of a bot, when the master has forgotten or didn't know the player.</summary>
    private static void Seat(RuntimeConfig config, RoomMember member)
    {
        var team = member.Team == RelayTeam.Blue ? Team.Blue : Team.Red;
        var seat = Array.FindLastIndex(config.aiPlayers ?? [], bot => HasHero(bot) && bot.Team == team && bot.actorID <= 0);
        if (seat < 0)
            throw Refusal($"There is no seat for player {member.Actor}.");
        config.aiPlayers![seat].actorID = member.Actor;
        config.Players![seat] = config.aiPlayers[seat];
    }

    private void Require<T>(string? guid) where T : AssetObject
    {
        if (content.MatchAssets.FindOrNull(guid) is not T)
            throw Refusal($"There is no {typeof(T).Name} '{guid}'.");
    }

    private void RequireIfNamed<T>(string? guid) where T : AssetObject
    {
        if (!string.IsNullOrEmpty(guid))
            Require<T>(guid);
    }

    private static RefusedException Refusal(string reason) => new(RelayError.BadConfiguration, $"The match's configuration was refused. {reason}");
}
