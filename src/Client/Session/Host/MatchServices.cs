using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>What a match reaches outside of itself. The program puts them here when it starts; alone there may be none.</summary>
public static class MatchServices
{
    static MatchServices() => GameLoop.WasReset += static () => (Relay, FindGoods, LoadReplay) = (null, null, null);

    public static RelayClient? Relay { get; set; }

    /// <summary>Finds a piece of the goods catalogue by its name.</summary>
    public static Func<string, CatalogItem?>? FindGoods { get; set; }

    /// <summary>
    /// Gives the start configuration that a stored replay was played with, its recorded input included; the given one when
    /// there is no such replay.
    /// </summary>
    public static Func<string, RuntimeConfig, RuntimeConfig>? LoadReplay { get; set; }
}
