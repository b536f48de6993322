using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Takes down what happens to the player, for those who look after the game.</summary>
public interface IPlayerEvents
{
    void WritePlayerEvent(string eventName, IReadOnlyDictionary<string, object?> value);
}

/// <summary>What a match reaches outside of itself. The program puts them here when it starts; alone there may be none.</summary>
public static class MatchServices
{
    static MatchServices() => GameLoop.WasReset += static () => (Relay, Telemetry, FindGoods, LoadReplay) = (null, null, null, null);

    public static RelayClient? Relay { get; set; }
    public static IPlayerEvents? Telemetry { get; set; }

    /// <summary>Finds a piece of the goods catalogue by its name.</summary>
    public static Func<string, CatalogItem?>? FindGoods { get; set; }

    /// <summary>
    /// Gives the start configuration that a stored replay was played with, its recorded input included; the given one when
    /// there is no such replay.
    /// </summary>
    public static Func<string, RuntimeConfig, RuntimeConfig>? LoadReplay { get; set; }
}
