using System.Text.Json;

namespace Thornmaw.Services;

/// <summary>
/// The values, in percent, that one stat's boost can have in an honest configuration. Which of the title's modifiers apply,
/// and what they draw, is the master's knowledge; the range holds every way that it may have gone.
/// </summary>
internal readonly record struct BoostRange(int Lowest, int Highest)
{
    public bool Holds(int boost) => boost >= Lowest && boost <= Highest;

    /// <summary>Modifiers only ever squeeze or cap what a human has bought.</summary>
    public static BoostRange OfHuman(int rank) => new(0, rank);

    /// <param name="stat">"Armor", "Attack", "Health" or "Speed".</param>
    /// <param name="bestRank">The highest rank in this stat among the match's humans.</param>
    public static BoostRange OfBot(IEnumerable<TitleModifier> modifiers, string stat, int bestRank)
    {
        var range = new BoostRange(0, 0);
        foreach (var modifier in modifiers)
        {
            range = modifier.Name switch
            {
                "Normalize" => range,
                "SetBotVariance" => range.Widened(-modifier.Number("statSpread", 18) / 2, bestRank + modifier.Number("statSpread", 18) / 2),
                "CapStats" => range with { Highest = Math.Clamp((int)modifier.Number(stat, stat == "Speed" ? 35 : 100), 0, range.Highest) },
                _ => range.Scaled(modifier.Number("botModifier", 1) * modifier.Number($"bot{stat}Modifier", 1), modifier.Number($"bot{stat}Offset", 0)),
            };
        }
        return range;
    }

    private BoostRange Scaled(double factor, double offset) => Widened(Lowest * factor + offset, Highest * factor + offset);

    /// <summary>Rounded outwards: clients compute in single precision.</summary>
    private BoostRange Widened(double a, double b) =>
        new(Math.Min(Lowest, (int)Math.Floor(Math.Min(a, b) - 0.001)), Math.Max(Highest, (int)Math.Ceiling(Math.Max(a, b))));
}

/// <summary>An entry of the title data's "StatModifiers".</summary>
internal sealed record TitleModifier(string Name, IReadOnlyDictionary<string, JsonElement> Fields)
{
    public static List<TitleModifier> ReadAll(ServerContent content) =>
    [
        .. (Json.Read<Listing>(content.TitleData.GetValueOrDefault("StatModifiers", "{}"))?.modifiers ?? [])
            .Select(entry => new TitleModifier(entry.Modifier, FieldsOf(entry.Data))),
    ];

    public double Number(string field, double fallback) =>
        Fields.TryGetValue(field, out var value) && value.ValueKind == JsonValueKind.Number ? value.GetDouble() : fallback;

    private static Dictionary<string, JsonElement> FieldsOf(string? data)
    {
        try
        {
            return Json.Read<Dictionary<string, JsonElement>>(data ?? "{}") ?? [];
        }
        catch (FormatException)
        {
            // Clients use such a modifier with its defaults.
            return [];
        }
    }

    private sealed record Listing(List<Entry>? modifiers);

    private sealed record Entry(string Modifier, string? Data);
}
