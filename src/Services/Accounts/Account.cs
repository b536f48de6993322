using System.Text.Json.Serialization;

namespace Thornmaw.Services;

/// <summary>Everything that the server stores about a player, as one document.</summary>
internal sealed class Account
{
    /// <summary>The entries of <see cref="Data"/> that have a property here, with the type that each is read as.</summary>
    public static readonly (string Key, Type Type)[] KeptRecords =
        [("Level", typeof(int)), ("Mods", typeof(PlayerStats)), ("Stats", typeof(Dictionary<string, HeroTotals>))];

    public string Id { get; set; } = "";
    public string EntityId { get; set; } = "";
    public DateTime Created { get; set; }
    public string? DisplayName { get; set; }
    public string? Email { get; set; }
    public string? PushToken { get; set; }
    public Dictionary<string, int> Statistics { get; set; } = [];
    public Dictionary<string, string> Data { get; set; } = [];
    public uint DataVersion { get; set; }
    public Dictionary<string, int> Currencies { get; set; } = [];
    public List<ItemInstance> Inventory { get; set; } = [];
    public List<string> Friends { get; set; } = [];

    /// <summary>Names of rewards that are given only once.</summary>
    public HashSet<string> Granted { get; set; } = [];

    /// <summary>The newest come last.</summary>
    public List<Receipt> Receipts { get; set; } = [];

    /// <summary>The match that the player was given a seat in last.</summary>
    public PlayedMatch? LastMatch { get; set; }

    [JsonIgnore]
    public int Level
    {
        get => DataOr("Level", 1);
        set => SetData("Level", value);
    }

    /// <summary>The ranks that the player has bought.</summary>
    [JsonIgnore]
    public PlayerStats Mods
    {
        get => DataOr("Mods", new PlayerStats());
        set => SetData("Mods", value);
    }

    /// <summary>By the skin's item id.</summary>
    [JsonIgnore]
    public Dictionary<string, HeroTotals> SkinTotals
    {
        get => DataOr("Stats", new Dictionary<string, HeroTotals>());
        set => SetData("Stats", value);
    }

    [JsonIgnore]
    public int MatchesPlayed => SkinTotals.Values.Sum(static totals => totals.Played);

    public int this[string statistic]
    {
        get => Statistics.GetValueOrDefault(statistic);
        set => Statistics[statistic] = value;
    }

    public bool Owns(string itemId) => Inventory.Exists(item => item.ItemId == itemId);

    /// <summary>The stored value, or the fallback when there is none.</summary>
    public T DataOr<T>(string key, T fallback) => Data.TryGetValue(key, out var text) ? Json.Read<T>(text) ?? fallback : fallback;

    public void SetData<T>(string key, T value)
    {
        Data[key] = value as string ?? Json.Write(value);
        DataVersion++;
    }
}

/// <summary>What a match has brought a player. It is kept with the account, so that a restart neither loses it nor pays it again.</summary>
internal sealed class PlayedMatch
{
    public string Id { get; set; } = "";

    /// <summary>Null until the match has ended, and also after that when it didn't count for the player's rating.</summary>
    public RankProgressData? Rank { get; set; }

    /// <summary>The match has ended, and its player took too little part in it to earn anything.</summary>
    public bool WasMissed { get; set; }

    /// <summary>The rewards of one share. The match pays one share, and a video on its report pays a second one.</summary>
    public List<ChestReward> Rewards { get; set; } = [];

    public int SharesPaid { get; set; }

    /// <summary>The player has watched the video that doubles the rewards.</summary>
    public bool HasVideo { get; set; }
}
