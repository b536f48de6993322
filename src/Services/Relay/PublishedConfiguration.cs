using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>
/// A start configuration as the room's master hands it to everybody. Whoever comes back later starts from the same one,
/// whatever has become of the room since.
/// </summary>
public static class PublishedConfiguration
{
    public static List<object?> Write(RuntimeConfig config) =>
    [
        config.Seed,
        config.GameConfigData.Guid,
        config.MapObjectivePointsData.Guid,
        config.CustomAIGameData.Guid,
        config.CampaignData.Guid,
        config.Map.Guid,
        config.isAIEnabled,
        config.isCampaignEnabled,
        config.SkipIntro,
        config.aiPlayers?.Select(Write).ToList<object?>(),
        config.Players?.Select(Write).ToList<object?>(),
    ];

    /// <param name="local">What concerns only this machine is taken from here.</param>
    public static RuntimeConfig Read(object? value, RuntimeConfig local)
    {
        var fields = new Fields(value);
        return new()
        {
            GameMode = local.GameMode,
            hasChallengeProgress = local.hasChallengeProgress,
            Seed = fields.Next<int>(),
            GameConfigData = new() { Guid = fields.Next<string?>() },
            MapObjectivePointsData = new() { Guid = fields.Next<string?>() },
            CustomAIGameData = new() { Guid = fields.Next<string?>() },
            CampaignData = new() { Guid = fields.Next<string?>() },
            Map = new() { Guid = fields.Next<string?>() },
            isAIEnabled = fields.Next<bool>(),
            isCampaignEnabled = fields.Next<bool>(),
            SkipIntro = fields.Next<bool>(),
            aiPlayers = fields.Next<List<object?>?>()?.Select(ReadPlayer).ToArray(),
            Players = fields.Next<List<object?>?>()?.Select(ReadPlayer).ToArray(),
        };
    }

    private static object? Write(RuntimePlayer? player) => player == null ? null : new List<object?>
    {
        player.CharacterData.Guid,
        player.KillstreakData.Guid,
        player.ProfileStatBoosts.ArmorMod,
        player.ProfileStatBoosts.AttackMod,
        player.ProfileStatBoosts.HealthMod,
        player.ProfileStatBoosts.SpeedMod,
        player.ProfileLevel,
        player.Username,
        (int)player.PlayerType,
        player.actorID,
        (int)player.Team,
    };

    private static RuntimePlayer ReadPlayer(object? value)
    {
        // A seat without anybody.
        if (value == null)
            return null!;
        var fields = new Fields(value);
        return new()
        {
            CharacterData = new() { Guid = fields.Next<string?>() },
            KillstreakData = new() { Guid = fields.Next<string?>() },
            ProfileStatBoosts = new()
            {
                ArmorMod = fields.Next<int>(),
                AttackMod = fields.Next<int>(),
                HealthMod = fields.Next<int>(),
                SpeedMod = fields.Next<int>(),
            },
            ProfileLevel = fields.Next<int>(),
            Username = fields.Next<string?>(),
            PlayerType = (PlayerType)fields.Next<int>(),
            actorID = fields.Next<int>(),
            Team = (Team)fields.Next<int>(),
        };
    }

    private sealed class Fields(object? value)
    {
        private readonly List<object?> _values = value as List<object?> ?? throw Unreadable();
        private int _next;

        public T Next<T>() => _next < _values.Count && _values[_next++] is var field && (field is T || field == null && default(T) == null)
            ? (T)field!
            : throw Unreadable();

        private static InvalidDataException Unreadable() =>
            new("The room's master started the match with a configuration that this version can't read.");
    }
}
