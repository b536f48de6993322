using System.Text.Json.Serialization;

namespace Thornmaw.Services;

/// <summary>One rank of a stat that can be bought.</summary>
public sealed class ModOption
{
    /// <summary>Gold.</summary>
    public int Cost;

    /// <summary>The rank that it reaches, counted over all levels.</summary>
    public int Amount;
}

/// <summary>The prices of the ranks of the player's present level, for each stat.</summary>
public sealed class ModTable
{
    public ModOption[]? speedTable;
    public ModOption[]? healthTable;
    public ModOption[]? attackTable;
    public ModOption[]? armorTable;

    /// <summary>Gold for every rank that is left.</summary>
    public int BuyAllCost;

    public bool CanBuyAll;

    [JsonIgnore]
    public Dictionary<string, ModOption[]?> Table => new()
    {
        [nameof(speedTable)] = speedTable,
        [nameof(healthTable)] = healthTable,
        [nameof(attackTable)] = attackTable,
        [nameof(armorTable)] = armorTable,
    };

    /// <summary>Whether the gold is enough for the rank that follows <paramref name="rank"/>.</summary>
    public static bool CanBuyMod(int gold, ModOption[]? options, int rank) => options?.FirstOrDefault(option => option.Amount > rank)?.Cost <= gold;

    /// <summary>Whether the gold is enough for the next rank of any stat.</summary>
    public bool CanBuyAllMod(int gold, PlayerStats ranks) =>
        CanBuyMod(gold, attackTable, ranks.Attack) || CanBuyMod(gold, armorTable, ranks.Armor)
        || CanBuyMod(gold, healthTable, ranks.Health) || CanBuyMod(gold, speedTable, ranks.Speed);
}
