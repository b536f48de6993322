using System.Text.Json;

namespace Thornmaw.Services;

/// <summary>Sell ranks of health, speed, attack and armour, five of each for a level.</summary>
internal sealed class UpgradeScripts(ScriptWorld world)
{
    private const int RanksInBlock = 5;
    private static readonly string[] Tables = ["healthTable", "speedTable", "attackTable", "armorTable"];

    public void AddTo(Dictionary<string, Func<ScriptCall, object?>> functions)
    {
        functions["GetModsUpgradeTable"] = GetTable;
        functions["PurchaseModUpgrade"] = Purchase;
    }

    private int TopRank => world.Content.Number("MaxModRank", 50);

    private object? GetTable(ScriptCall call)
    {
        var ranks = Ranks(call.Self);
        var block = ranks.Min() / RanksInBlock * RanksInBlock;
        var steps = block >= TopRank ? [] : Enumerable.Range(block + 1, RanksInBlock).Select(rank => new { Cost = Cost(rank), Amount = rank }).ToArray();
        var all = ranks.Sum(rank => steps.Where(step => step.Amount > rank).Sum(step => step.Cost));
        return new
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
        var request = call.Parameter<UpgradeRequest>();
        if (request.Keys.Count != request.Values.Count)
            throw new ScriptException("Each stat needs its number of ranks.");
        var ranks = Ranks(call.Self);
        var end = Math.Min(ranks.Min() / RanksInBlock * RanksInBlock + RanksInBlock, TopRank);
        var cost = 0;
        for (var i = 0; i < request.Keys.Count; i++)
        {
            var table = TableOf(request.Keys[i]);
            for (var bought = 0; bought < request.Values[i]; bought++)
            {
                if (ranks[table] >= end)
                    throw new ScriptException("The next ranks open when every stat of this level is complete.");
                cost += Cost(++ranks[table]);
            }
        }
        var isPaid = Treasury.TrySpend(call.Self, "GO", cost);
        if (!isPaid)
            ranks = Ranks(call.Self);
        var mods = new PlayerMods { Health = ranks[0], Speed = ranks[1], Attack = ranks[2], Armor = ranks[3] };
        if (isPaid)
        {
            call.Self.SetData("Mods", mods);
            var level = call.Self.DataOr("Level", 1);
            while (ranks.Min() >= level * RanksInBlock)
                level++;
            if (level != call.Self.DataOr("Level", 1))
                call.Self.SetData("Level", level);
        }
        return new { Success = isPaid, Args = request, UpdateMod = mods };
    }

    private int Cost(int rank) => world.Content.Number("ModUpgradeBaseCost", 100) + (rank - 1) * world.Content.Number("ModUpgradeCostModifier", 40);

    private static int[] Ranks(Account account)
    {
        var mods = account.DataOr("Mods", new PlayerMods());
        return [mods.Health, mods.Speed, mods.Attack, mods.Armor];
    }

    private static int TableOf(JsonElement key)
    {
        var index = key.ValueKind == JsonValueKind.Number && key.TryGetInt32(out var number) ? number : Array.IndexOf(Tables, key.ToString());
        return index >= 0 && index < Tables.Length ? index : throw new ScriptException($"There is no stat '{key}'.");
    }

    private sealed class UpgradeRequest
    {
        public List<JsonElement> Keys { get; set; } = [];
        public List<int> Values { get; set; } = [];
        public int Cost { get; set; }
    }
}
