using System.Text.Json.Serialization;

namespace Thornmaw.Client;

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

    /// <param name="level">How many of <paramref name="options"/> have been bought.</param>
    public bool CanBuyMod(int gold, IReadOnlyList<ModOption>? options, int level) =>
        options is not null && level < options.Count && options.Any(option => option.Cost <= gold);

    /// <summary>Whether the gold is enough for the next rank of any stat.</summary>
    public bool CanBuyAllMod(int gold, PlayerStats ranks)
    {
        return CanRaise(attackTable, ranks.Attack) || CanRaise(armorTable, ranks.Armor)
            || CanRaise(healthTable, ranks.Health) || CanRaise(speedTable, ranks.Speed);

        bool CanRaise(ModOption[]? options, int rank) => options?.FirstOrDefault(option => option.Amount > rank)?.Cost <= gold;
    }
}
