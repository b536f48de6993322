using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Brings the heroes of all seats into the match: first the humans', then bots until both teams are full.</summary>
internal static unsafe class HeroSetup
{
    private const int TeamSize = 3;

    public static void CreateAll(Frame frame)
    {
        for (var i = 0; i < GameController.AllPlayersSize; i++)
            frame.Global->GameController.AllPlayers[i].IsNull = true;
        var teams = default(TeamCounts);
        CreateHumans(frame, ref teams);
        if (frame.RuntimeConfig.isAIEnabled)
            CreateBots(frame, ref teams);
    }

    private static void CreateHumans(Frame frame, ref TeamCounts teams)
    {
        var config = frame.RuntimeConfig;
        var players = config.Players ?? [];
        for (var seat = 0; seat < players.Length; seat++)
        {
            if (players[seat] is not { CharacterData.Instance: { } data } player)
                continue;
            var hero = data.CreateCharacter(frame, player.Team);
            if (hero == null)
                return;
            hero->CharacterStatus.IsRealPlayer = true;
            TakeSeat(frame, hero, seat, FindInput(config, player, seat), teams.Next(player.Team));
            if (seat == 0 && config.isCampaignEnabled)
                frame.Signals.OnCreateCampaign(hero->EntityRef);
        }
    }

    private static void CreateBots(Frame frame, ref TeamCounts teams)
    {
        var roster = frame.RuntimeConfig.aiPlayers ?? [];
        var seats = FPMath.Min(frame.RuntimeConfig.MaxPlayers, roster.Length);
        for (var seat = 0; seat < seats && !teams.AreFull; seat++)
        {
            var isTaken = !frame.Global->GameController.AllPlayers[seat].IsNull;
            if (isTaken || roster[seat] is not { PlayerType: PlayerType.Competitor } bot)
                continue;
            var place = teams.Next(bot.Team);
            if (place >= TeamSize || bot.CharacterData.Instance is not { } data)
                continue;
            var hero = data.CreateCharacter(frame, bot.Team);
            if (hero == null)
                return;
            hero->AICharacterStatus.IsAI = true;
            hero->AITarget.IsNull = true;
            hero->AICharacterStatus.LastDamaged.IsNull = true;
            hero->AICharacterStatus.AIPathfindingPoints.IsNull = true;
            TakeSeat(frame, hero, seat, seat, place);
            frame.Signals.OnCreateAI(hero->EntityRef);
        }
    }

    private static void TakeSeat(Frame frame, Character* hero, int seat, int input, int place)
    {
        hero->Player = seat;
        hero->CharacterStatus.RuntimeIndex = input;
        hero->CharacterStatus.Health = hero->CharacterData.MaxHealth(frame, hero);
        frame.Global->GameController.AllPlayers[seat] = hero->EntityRef;
        SetPlayerSpawn(frame, hero, place);
    }

    private static void SetPlayerSpawn(Frame frame, Character* hero, int place)
    {
        var team = hero->CharacterStatus.Team;
        var places = team == Team.Blue ? frame.Layout.BlueSpawnPointLocations : frame.Layout.RedSpawnPointLocations;
        // More heroes than places: they share them in turn.
        hero->CharacterStatus.SpawnNum = place % FPMath.Max(places.Length, 1);
        var point = frame.Layout.GetTeamSpawnPoint(hero->CharacterStatus.SpawnNum, team);
        hero->Transform2D = new(point.Position, point.Rotation);
        hero->AICharacterStatus.SpawnLocation = point.Position;
        hero->DynamicBody.Layer = Layers.HeroLayer(team);
    }

    /// <summary>Inputs arrive by the order of the full roster, in which the relay's number names the player.</summary>
    private static int FindInput(RuntimeConfig config, RuntimePlayer player, int seat)
    {
        var index = Array.FindIndex(config.aiPlayers ?? [], other => other?.actorID == player.actorID);
        return index < 0 ? seat : index;
    }

    private struct TeamCounts
    {
        private int _blue;
        private int _others;

        public readonly bool AreFull => _blue >= TeamSize && _others >= TeamSize;

        /// <summary>The next place of the team, from 0.</summary>
        public int Next(Team team) => team == Team.Blue ? _blue++ : _others++;
    }
}
