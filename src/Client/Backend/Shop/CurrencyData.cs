using Thornmaw.Engine;
using ZindleTools.Collections;

namespace Thornmaw.Client;

/// <summary>The codes of the virtual currencies.</summary>
public static class CurrencyKeys
{
    public const string Gold = "GO";
    public const string Gem = "GE";
    public const string Key = "KE";
    public const string BattleToken = "BT";

    /// <summary>Null for an unknown code.</summary>
    public static string? StringNameFromKey(string? key) => key?.ToUpperInvariant() switch
    {
        Gold => "Gold",
        Gem => "Gems",
        Key => "Keys",
        BattleToken => "Battle Tokens",
        _ => null,
    };
}

/// <summary>How a currency is named and drawn.</summary>
[Storable]
public sealed class BackendCurrencyData
{
    public string code = "";
    public string displayName = "";
    public Sprite? icon;
    public string displayNamePlural = "";

    /// <summary>Without effect: every amount has the same picture.</summary>
    public Sprite? iconPlural;

    /// <summary>The number format of prices.</summary>
    public string FormatCode = "N0";

    /// <summary>Prices are multiplied by this before they are shown.</summary>
    public float priceModifer = 1;
}

/// <summary>The currencies by code.</summary>
public sealed class CurrencyData : SerializableDictionary<string, BackendCurrencyData>;
