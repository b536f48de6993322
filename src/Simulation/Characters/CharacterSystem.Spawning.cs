using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

// Brings the heroes of all seats into the match: first the humans', then bots until both teams are full.
public sealed unsafe partial class CharacterSystem
{
    private const int TeamSize = 3;

    /// <summary>Puts a hero on one of its team's spawn points. More heroes than points share them in turn.</summary>
    public static void SetPlayerSpawn(Character* player, MapObjectivePointsData map, int spawnIndex)
    {
        var team = player->CharacterStatus.Team;
        var points = team == Team.Blue ? map.BlueSpawnPointLocations : map.RedSpawnPointLocations;
        player->CharacterStatus.SpawnNum = spawnIndex % FPMath.Max(points.Length, 1);
        var point = map.GetTeamSpawnPoint(player->CharacterStatus.SpawnNum, team);
        player->Transform2D = new(point.Position, point.Rotation);
        player->AICharacterStatus.SpawnLocation = point.Position;
        AssignCharacterTeamLayer(player);
    }

    /// <summary>A hero that the AI plays; null when there is no room for another character.</summary>
    public static Character* CreateAIPlayer(Frame frame, CharacterData data, Team team, MapObjectivePointsData map, int spawnIndex)
    {
        var hero = data.CreateCharacter(frame, team);
        if (hero == null)
            return null;
        hero->AICharacterStatus.IsAI = true;
        hero->AICharacterStatus.LastDamaged.IsNull = true;
        hero->AICharacterStatus.AIPathfindingPoints.IsNull = true;
        SetPlayerSpawn(hero, map, spawnIndex);
        return hero;
    }

    /// <summary>Puts a hero or pet on its team's layer. Of the other kinds, only those without a team still need one.</summary>
    public static void AssignCharacterTeamLayer(Character* character)
    {
        var team = character->CharacterStatus.Team;
        if (character->CharacterData.Type() == CharacterType.Hero)
            character->DynamicBody.Layer = Layers.HeroLayer(team);
        else if (team == Team.None || character->CharacterData.SubType() == CharacterSubType.PetMob)
            character->DynamicBody.Layer = Layers.MobLayer(team);
    }

    protected override void DelayedInit(Frame frame)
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
            SetPlayerSpawn(hero, frame.Layout, teams.Next(player.Team));
            TakeSeat(frame, hero, seat, FindInput(config, player, seat));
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
            // A seat without a hero takes no place, or a master could weaken the other team with one.
            if (isTaken || roster[seat] is not { PlayerType: PlayerType.Competitor, CharacterData.Instance: { } data } bot)
                continue;
            var place = teams.Next(bot.Team);
            if (place >= TeamSize)
                continue;
            var hero = CreateAIPlayer(frame, data, bot.Team, frame.Layout, place);
            if (hero == null)
                return;
            TakeSeat(frame, hero, seat, seat);
            frame.Signals.OnCreateAI(hero->EntityRef);
        }
    }

    private static void TakeSeat(Frame frame, Character* hero, int seat, int input)
    {
        hero->Player = seat;
        hero->CharacterStatus.RuntimeIndex = input;
        hero->CharacterStatus.Health = hero->CharacterData.MaxHealth(frame, hero);
        frame.Global->GameController.AllPlayers[seat] = hero->EntityRef;
    }

    /// <summary>Inputs follow the full roster, in which the player is found by its number in the relay room.</summary>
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
