using System.Formats.Nrbf;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>A start configuration as a replay stores it, without anything that belongs to the relay room of the match.</summary>
internal static class SerilizableRuntimeConfig
{
    private const string PlayerClass = "SerilizableRuntimePlayer";

    public static NrbfObject Write(RuntimeConfig config) => new(
        nameof(SerilizableRuntimeConfig),
        ("gameConfigData", config.GameConfigData.Guid),
        ("mapObjectivePointsData", config.MapObjectivePointsData.Guid),
        ("customAIGameData", config.CustomAIGameData.Guid),
        ("map", config.Map.Guid),
        ("currentTier", 0),
        ("seed", config.Seed),
        ("maxPlayers", config.MaxPlayers),
        // Replays are always played with bots, so one of a match without them must not name any.
        ("aiPlayers", (config.aiPlayers ?? []).Select(player => config.isAIEnabled || player?.actorID > 0 ? WritePlayer(player) : null).ToArray()),
        ("players", (config.Players ?? []).Select(WritePlayer).ToArray()));

    public static RuntimeConfig Read(SerializationRecord record)
    {
        var stored = record.AsClass(nameof(SerilizableRuntimeConfig));
        return NumberHumans(new()
        {
            GameConfigData = new() { Guid = stored.GetString("gameConfigData") },
            MapObjectivePointsData = new() { Guid = stored.GetString("mapObjectivePointsData") },
            CustomAIGameData = new() { Guid = stored.GetString("customAIGameData") },
            Map = new() { Guid = stored.GetString("map") },
            Seed = stored.GetInt32("seed"),
            aiPlayers = [.. stored.GetList("aiPlayers").Select(ReadPlayer)],
            Players = [.. stored.GetList("players").Select(ReadPlayer)],
        });
    }

    /// <summary>The simulation finds a human's input by the actor number, so each gets one of its own again.</summary>
    public static RuntimeConfig NumberHumans(RuntimeConfig config)
    {
        foreach (var (seat, (human, anybody)) in config.Players!.Zip(config.aiPlayers!).Index())
        {
            var isHuman = !string.IsNullOrEmpty(human?.CharacterData.Guid);
            human?.actorID = isHuman ? seat + 1 : 0;
            anybody?.actorID = isHuman ? seat + 1 : -1;
        }
        return config;
    }

    public static ProfileStatBoosts ReadBoosts(ClassRecord boosts) => new()
    {
        ArmorMod = boosts.GetInt32("ArmorMod"),
        AttackMod = boosts.GetInt32("AttackMod"),
        HealthMod = boosts.GetInt32("HealthMod"),
        SpeedMod = boosts.GetInt32("SpeedMod"),
    };

    private static NrbfObject? WritePlayer(RuntimePlayer? player) => player == null ? null : new(
        PlayerClass,
        ("CharacterData", player.CharacterData.Guid),
        ("KillstreakData", player.KillstreakData.Guid),
        ("ProfileStatBoosts", WriteBoosts(player.ProfileStatBoosts)),
        ("ProfileLevel", player.ProfileLevel),
        ("Username", player.Username),
        ("PlayerType", (int)player.PlayerType),
        ("Team", (int)player.Team));

    private static NrbfObject WriteBoosts(ProfileStatBoosts boosts) => new(
        nameof(ProfileStatBoosts),
        ("ArmorMod", boosts.ArmorMod), ("AttackMod", boosts.AttackMod), ("HealthMod", boosts.HealthMod), ("SpeedMod", boosts.SpeedMod));

    private static RuntimePlayer ReadPlayer(SerializationRecord? record)
    {
        // An empty seat.
        if (record == null)
            return null!;
        var player = record.AsClass(PlayerClass);
        return new()
        {
            CharacterData = new() { Guid = player.GetString("CharacterData") },
            KillstreakData = new() { Guid = player.GetString("KillstreakData") },
            ProfileStatBoosts = ReadBoosts(player.GetSerializationRecord("ProfileStatBoosts").AsClass(nameof(ProfileStatBoosts))),
            ProfileLevel = player.GetInt32("ProfileLevel"),
            Username = player.GetString("Username"),
            PlayerType = (PlayerType)player.GetInt32("PlayerType"),
            Team = (Team)player.GetInt32("Team"),
        };
    }
}
