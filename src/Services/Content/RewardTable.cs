using System.Security.Cryptography;

namespace Thornmaw.Services;

/// <summary>What a chest may hold. Every draw gives one thing from each row.</summary>
public sealed class RewardTable
{
    public List<RewardRow> Rows { get; set; } = [];

    /// <summary>By how many percent amounts of currency grow with each player level.</summary>
    public int PercentALevel { get; set; }

    internal List<ChestReward> Draw(int level, Func<string, bool> owns)
    {
        var drawn = new List<ChestReward>();
        foreach (var row in Rows)
        {
            // Items that the player owns already aren't drawn: the row's other choices take their place.
            var open = row.OneOf.Where(choice => choice.Type == RewardType.Currency || !owns(choice.Id)).ToList();
            var weight = open.Sum(choice => choice.Weight);
            if (weight <= 0)
                continue;
            var mark = RandomNumberGenerator.GetInt32(weight);
            var choice = open.First(one => (mark -= one.Weight) < 0);
            var amount = choice.Most > choice.Value ? RandomNumberGenerator.GetInt32(choice.Value, choice.Most + 1) : choice.Value;
            if (choice.Type == RewardType.Currency)
                amount += amount * PercentALevel * (level - 1) / 100;
            drawn.Add(new ChestReward { Type = choice.Type, Id = choice.Id, Value = amount });
        }
        return drawn;
    }
}

public sealed class RewardRow
{
    public List<RewardChoice> OneOf { get; set; } = [];
}

public sealed class RewardChoice
{
    public RewardType Type { get; set; }
    public string Id { get; set; } = "";
    public int Value { get; set; } = 1;

    /// <summary>When set, the amount is drawn between <see cref="Value"/> and this.</summary>
    public int Most { get; set; }

    public int Weight { get; set; } = 1;
}
