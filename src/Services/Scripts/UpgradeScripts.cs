namespace Thornmaw.Services;

/// <summary>Sell ranks of health, speed, attack and armour, five of each for a level.</summary>
internal sealed class UpgradeScripts(ScriptWorld world)
{
    private const int RanksInBlock = 5;

    public void AddTo(Dictionary<string, Func<ScriptCall, object?>> functions)
    {
        functions["GetModsUpgradeTable"] = GetTable;
        functions["PurchaseModUpgrade"] = Purchase;
    }

    private int TopRank => world.Content.Number("MaxModRank", 50);

    private object? GetTable(ScriptCall call)
    {
        var ranks = RanksOf(call.Self.Mods);
        var block = ranks.Min() / RanksInBlock * RanksInBlock;
        var open = Enumerable.Range(block + 1, block < TopRank ? RanksInBlock : 0);
        ModOption[] steps = [.. open.Select(rank => new ModOption { Cost = Cost(rank), Amount = rank })];
        var all = ranks.Sum(rank => steps.Where(step => step.Amount > rank).Sum(step => step.Cost));
        return new ModTable
        {
            speedTable = steps,
            healthTable = steps,
            attackTable = steps,
            armorTable = steps,
            BuyAllCost = all,
            CanBuyAll = all > 0 && call.Self.Currencies.GetValueOrDefault("GO") >= all,
        };
    }

    private object? Purchase(ScriptCall call)
    {
        var request = call.Parameter<UpgradeModRequest>();
        var (stats, counts) = (request.Keys ?? [], request.Values ?? []);
        if (stats.Count != counts.Count)
            throw new ScriptException("Each stat needs its number of ranks.");
        var ranks = RanksOf(call.Self.Mods);
        var end = Math.Min(ranks.Min() / RanksInBlock * RanksInBlock + RanksInBlock, TopRank);
        var cost = 0;
        foreach (var (stat, count) in stats.Zip(counts))
        {
            if (!Enum.IsDefined(stat))
                throw new ScriptException($"There is no stat '{stat}'.");
            for (var bought = 0; bought < count; bought++)
            {
                if (ranks[(int)stat] >= end)
                    throw new ScriptException("The next ranks open when every stat of this level is complete.");
                cost += Cost(++ranks[(int)stat]);
            }
        }
        if (!Treasury.TrySpend(call.Self, "GO", cost))
            return new UpgradeModResponse { Args = request, UpdateMod = call.Self.Mods };

        call.Self.Mods = new(speed: ranks[1], health: ranks[0], attack: ranks[2], armor: ranks[3]);
        call.Self.Level = Math.Max(call.Self.Level, ranks.Min() / RanksInBlock + 1);
        new LevelChests(call.Self).Count();
        return new UpgradeModResponse { Success = true, Args = request, UpdateMod = call.Self.Mods };
    }

    private int Cost(int rank) => world.Content.Number("ModUpgradeBaseCost", 100) + (rank - 1) * world.Content.Number("ModUpgradeCostModifier", 40);

    /// <summary>In the order of <see cref="UpgradeableStatType"/>.</summary>
    private static int[] RanksOf(PlayerStats mods) => [.. Enum.GetValues<UpgradeableStatType>().Select(mods.RankOf)];
}
