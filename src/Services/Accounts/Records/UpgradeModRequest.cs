using System.Text.Json.Serialization;

namespace Thornmaw.Services;

/// <summary>The stats of which players buy ranks, named as their price lists in <see cref="ModTable"/>.</summary>
[JsonConverter(typeof(JsonStringEnumConverter<UpgradeableStatType>))]
public enum UpgradeableStatType
{
    healthTable = 0,
    speedTable = 1,
    attackTable = 2,
    armorTable = 3,
}

/// <summary>Asks for ranks of stats.</summary>
public sealed class UpgradeModRequest
{
    public List<UpgradeableStatType>? Keys;

    /// <summary>How many ranks, for each of <see cref="Keys"/>.</summary>
    public List<int>? Values;

    /// <summary>Gold for all of them.</summary>
    public int Cost;
}

/// <summary>Whether ranks were bought, and the ranks that the player has now.</summary>
public sealed class UpgradeModResponse
{
    public bool Success;
    public UpgradeModRequest? Args;
    public PlayerStats UpdateMod = new();
}
