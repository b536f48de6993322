using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Thornmaw.Utilities;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>
/// Turns the relay room that matchmaking has filled into a start configuration, and has the match loaded. Every machine makes
/// one, since any may be the master by the time all have loaded; the master's, as the server corrects it, is the one that all play.
/// </summary>
public sealed class LockstepGameService
{
    [Inject] public GameDataManager GameDataManager { get; set; } = null!;
    [Inject] public TelemetryService TelemetryService { get; set; } = null!;
    [Inject] public ISquadInviteService SquadInviteService { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public GamePlayConfig GamePlayConfig { get; set; } = null!;
    [Inject] public TitleData TitleData { get; set; } = null!;
    [Inject] public ILoadingScreen LoadingScreen { get; set; } = null!;
    [Inject] public MatchMakingService MatchMakingService { get; set; } = null!;

    /// <summary>Raised with the humans and the bots, before their stat boosts are balanced.</summary>
    public BrakkaAction<RuntimePlayer?[], RuntimePlayer?[]> BeforeModifyStats { get; } = new();

    private static RelayClient Relay => MatchServices.Relay ?? throw new InvalidOperationException("Not connected to relay");

    private static RelayRoom Room => Relay.CurrentRoom ?? throw new InvalidOperationException("Can't start networked game when not in a room");

    /// <summary>Starts the match of the room that the client is in.</summary>
    /// <param name="mission">Played alone with its own roster, in place of the room's match.</param>
    /// <param name="onError">Called when the match could not be loaded; the player is back in the menu then.</param>
    /// <exception cref="InvalidOperationException">The room lacks something. Nothing has been loaded.</exception>
    public RuntimeConfig StartGame(string? matchId, bool isAIEnabled, bool isReconnect, CampaignDataAsset? mission = null, Action<Exception>? onError = null)
    {
        Log.Information("LockstepGameService StartGame ");
        var config = mission == null ? ConfigureMatch(isAIEnabled) : ConfigureMission(mission);
        config.GameConfigData = AssetDatabase.Current.All.OfType<GameControllerData>().First();
        config.CustomAIGameData = AssetDatabase.Current.All.OfType<CustomAIGameData>().FirstOrDefault();
        TrackRoomForRejoin();
        if (mission != null)
            LoadingScreen.Show(null);
        if (!LockstepGame.IsSpectator)
            WriteGameStartedEvent(config);
        PlayerAccountData.PlayerState |= PlayerOnlineState.InGame;
        SquadInviteService.StopListening();

        // Nobody waits for spectators, and a player who rejoins doesn't wait for the others.
        var awaited = (isReconnect ? [] : Room.Competitors()).Append(Relay.LocalPlayer).Select(static player => player.ActorNumber);
        GamePlayConfig.LoadMatch(GamePlayConfig.GameplayScene, awaited, config).Done(rejected: error => onError?.Invoke(error));
        return config;
    }

    /// <summary>Enters the running match of a room to which the client has returned.</summary>
    public RuntimeConfig ReJoinGame(string? matchId, bool isAIEnabled, Action<Exception>? onError = null) =>
        StartGame(matchId, isAIEnabled, isReconnect: true, mission: null, onError);

    public static void TrackRoomForRejoin() => StoredRoom.Track(Relay);

    public MapAsset GetMap(CampaignDataAsset? mission, int tier) => mission?.missionData.MapAsset ?? GameDataManager.GetTierMap(tier);

    public MapObjectivePointsDataAsset GetMapConfig(CampaignDataAsset? mission, int tier) =>
        mission?.missionData.MapConfigAsset ?? GameDataManager.GetTierMapConfig(tier);

    public RuntimePlayer SetUpPlayer(RelayPlayer player)
    {
        var skinId = AssertPlayerPropertySet<string>(player, PlayerKeys.Skin);
        if (AssertPlayerPropertySet<int[]>(player, PlayerKeys.Stats) is not [var speed, var health, var attack, var armor])
            throw new InvalidOperationException($"Player [{player.Nickname}]'s [{PlayerKeys.Stats}] property must hold four numbers.");
        if (!GameDataManager.TryGetLockstepAssetByCatalog<SkinDataAsset>(skinId, out var skin))
            throw new InvalidOperationException($"Skin {skinId} could not be found! unable to Load character for player {player.ActorNumber}");
        var killstreakId = player.CustomProperties.GetValueOrDefault(PlayerKeys.Killstreak) as string;
        GameDataManager.TryGetLockstepAssetByCatalog<KillstreakDataAsset>(killstreakId, out var killstreak);
        return new()
        {
            Team = TeamOf(player.Team),
            ProfileStatBoosts = new() { SpeedMod = speed, HealthMod = health, AttackMod = attack, ArmorMod = armor },
            ProfileLevel = player.CustomProperties.GetValueOrDefault(PlayerKeys.Level) as int? ?? 0,
            Username = player.Nickname,
            KillstreakData = killstreak?.Settings,
            CharacterData = skin.Settings,
            actorID = player.ActorNumber,
        };
    }

    public RuntimePlayer SetUpBotPlayer(MockRelayPlayer? bot)
    {
        if (bot == null)
            throw new InvalidOperationException("Bot data is null! cannot makea bot player for this slot");
        if (string.IsNullOrEmpty(bot.Skin))
            throw new InvalidOperationException($"Bot Player {bot.Username} does not have a skin selected!");
        if (!GameDataManager.TryGetLockstepAssetByCatalog<SkinDataAsset>(bot.Skin, out var skin))
            throw new InvalidOperationException($"Bot Player {bot.Username} Skin could not be found! unable to Load character for bot");
        return new() { Team = TeamOf(bot.Team), CharacterData = skin.Settings, ProfileLevel = 1, actorID = -1, Username = bot.Username };
    }

    public static void ModifyStats(RuntimePlayer?[] humans, RuntimePlayer?[] bots, IEnumerable<StatModifier?> modifiers, BalancingFacts facts)
    {
        StatModifier.ApplyAll(humans, bots, modifiers, facts);
        foreach (var player in humans.Concat(bots).OfType<RuntimePlayer>())
            Log.Information($"{(player.actorID > 0 ? "Humans" : "Bots")} Total: {Json.Write(player.ProfileStatBoosts)}");
    }

    /// <summary>Checks what the master writes into a room before its match.</summary>
    public static void AssertMasterHasSetupRoom()
    {
        string[] required = [RoomKeys.Red, RoomKeys.Blue, RoomKeys.Seed, RoomKeys.StartTime];
        if (required.FirstOrDefault(static key => !Room.CustomProperties.ContainsKey(key)) is { } missing)
            throw new InvalidOperationException($"The Room Property [{missing}] must be set by the master before starting a game");
        if (!Room.IsOpen)
            throw new InvalidOperationException("The master must set the room open before starting a game");
        if (Room.IsVisible)
            throw new InvalidOperationException("The master must set the room invisible before starting a game");
    }

    private static RuntimeConfig ConfigureMission(CampaignDataAsset mission)
    {
        var config = mission.GetRuntimeConfig();
        if (mission.missionData.MapConfigAsset is { } layout)
            config.MapObjectivePointsData = layout.Settings;
        return config;
    }

    /// <summary>The humans take the first seats by their actor numbers, and the bots those that are left.</summary>
    private RuntimeConfig ConfigureMatch(bool isAIEnabled)
    {
        var room = Room;
        if (room.Players.Any(static player => player.Team == RelayTeam.None && player.CustomProperties.GetValueOrDefault(PlayerKeys.Spectator) is not true))
            Log.Error("Team set to none!");
        if (!room.TryGetProperty<string>(RoomKeys.BotPlayers, out var botList))
            Log.Error("No BotPlayers in Relay room!");
        // Whoever came too late for a running match may have no skin, and must not keep others from returning to it.
        var humans = room.Competitors().Where(static player => Relay.Match is null || player.CustomProperties.ContainsKey(PlayerKeys.IsReady))
            .Select(SetUpPlayer).ToArray();
        var bots = MockRelayPlayer.ReadList(botList).Select(SetUpBotPlayer).ToArray();

        BeforeModifyStats.Invoke(humans, bots);
        ModifyStats(humans, bots, TitleData.StatModifiers, new(PlayerAccountData.GamesPlayed, Number(RoomKeys.Seed), Number(RoomKeys.Rating)));

        var seats = Enumerable.Range(0, room.MaxPlayers).ToArray();
        var tier = int.Min(GameDataManager.MaxObjectiveTier, room.GetProperty<int>(RoomKeys.Tier));
        return new()
        {
            Seed = room.GetProperty<int>(RoomKeys.Seed),
            GameMode = GameMode.Multiplayer,
            Players = [.. seats.Select(seat => humans.ElementAtOrDefault(seat) ?? new())],
            aiPlayers = [.. seats.Select(seat => humans.Concat(bots).ElementAtOrDefault(seat)!)],
            Map = GetMap(null, tier).Settings,
            MapObjectivePointsData = GetMapConfig(null, tier).Settings,
            hasChallengeProgress = true,
            isAIEnabled = TitleData.IsAIEnabled && isAIEnabled,
        };

        int? Number(string key) => room.CustomProperties.GetValueOrDefault(key) as int?;
    }

    private void WriteGameStartedEvent(RuntimeConfig config)
    {
        var local = Relay.LocalPlayer;
        TelemetryService.WritePlayerEvent("GameStartedEvent", new Dictionary<string, object?>
        {
            ["username"] = local.Nickname,
            ["Skin"] = config.Players?.FirstOrDefault(player => player.actorID == local.ActorNumber)?.CharacterData.Guid ?? "",
            ["BackendId"] = PlayerAccountData.BackendId,
            ["RelayRoomName"] = Room.Name,
            ["GameSeed"] = config.Seed,
            ["Bots"] = Room.CustomProperties.GetValueOrDefault(RoomKeys.BotPlayers) ?? "",
            ["RuntimePlayers"] = Describe(config.Players),
            ["RuntimeAiPlayers"] = Describe(config.aiPlayers),
            ["RuntimeConfigHash"] = config.GetHashCode(),
            ["Tier"] = PlayerAccountData.Tier,
            ["GameId"] = MatchMakingService.GameId,
        });

        static string Describe(RuntimePlayer?[]? seats) => Json.Write(seats?.Select(static seat => new
        {
            seat?.Username,
            seat?.Team,
            seat?.PlayerType,
            seat?.ProfileLevel,
            CharacterDataGuid = seat?.CharacterData.Guid,
            KillstreakDataGuid = seat?.KillstreakData.Guid,
            seat?.ProfileStatBoosts,
        }));
    }

    private static T AssertPlayerPropertySet<T>(RelayPlayer player, string key) where T : class =>
        player.CustomProperties.GetValueOrDefault(key) as T ?? throw new InvalidOperationException(
            $"This client does not have Player [{player.Nickname}]'s [{key}] property! Which needs to be decided and agreed on for all players "
            + "before RuntimeConfig can be generated.\n Unable to generate RuntimeConfig for this player.");

    private static Team TeamOf(RelayTeam team) => team == RelayTeam.Blue ? Team.Blue : Team.Red;
}
