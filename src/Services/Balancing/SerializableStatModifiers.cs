namespace Thornmaw.Services;

/// <summary>The balancing as the title data writes it: the name of each modifier, and its fields as JSON text.</summary>
public sealed class SerializableStatModifiers
{
    public List<Entry> modifiers = [];

    /// <summary>A modifier that this version doesn't know leaves an empty entry.</summary>
    public List<StatModifier?> ToList(Action<string> warn) =>
        [.. modifiers.Select(entry => StatModifierFactory.CreateModifier(entry.Modifier, entry.Data, warn))];

    /// <summary>One modifier.</summary>
    public sealed class Entry
    {
        public string Modifier = "";
        public string? Data;
    }
}

/// <summary>Knows the modifiers by the names that the title data gives them.</summary>
public static class StatModifierFactory
{
    public static StatModifier? CreateModifier(string name, string? data, Action<string> warn)
    {
        if (Create(name) is not { } modifier)
        {
            warn($"Stat Modifier: {name} not supported\nData: {data}");
            return null;
        }
        try
        {
            return string.IsNullOrWhiteSpace(data) ? modifier : Json.Read(data, modifier.GetType()) as StatModifier ?? modifier;
        }
        catch (FormatException fault)
        {
            warn($"The data of the stat modifier {name} can't be read, so it keeps its defaults: {fault.Message}");
            return modifier;
        }
    }

    internal static StatModifier? Create(string name) => name switch
    {
        "BronzeELO" or "SilverELO" or "GoldELO" or "PlatinumELO" or "DiamondELO" => new LowELOPlayerStatsModifier(),
        "CapStats" => new CapStatsModifier(),
        "Normalize" => new NormalizePlayerStatsModifier(),
        "SetBotVariance" => new SetBotSpreadStatModifier(),
        "NewPlayer" => new NewPlayerStatsModifier(),
        _ => null,
    };
}
