using System.Text.Json.Serialization;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>How rewarded videos are offered.</summary>
public sealed class AdsObject
{
    public int Amount;

    /// <summary>Seconds.</summary>
    public int TTR = 30;

    /// <summary>What the button says while it can be pressed.</summary>
    public string? AdsDefaultText;
}

/// <summary>How much the server wants clients to log.</summary>
public sealed class AnalyticsSettings
{
    public int LogLevel;

    [JsonIgnore] public int Log => LogLevel;
}

/// <summary>One field of the prize wheel.</summary>
public sealed class PrizeData
{
    public string DisplayName = "";

    /// <summary>The chance to win the prize, as a share of the sum of all weights.</summary>
    public int weight;

    public List<ChestReward> reward = [];
}
