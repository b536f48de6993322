using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>What a match reaches outside of itself. The program puts them here when it starts; alone there may be none.</summary>
public static class MatchServices
{
    static MatchServices() => GameLoop.WasReset += static () => (Relay, FindGoods) = (null, null);

    public static RelayClient? Relay { get; set; }

    /// <summary>Finds a piece of the goods catalogue by its name.</summary>
    public static Func<string, CatalogItem?>? FindGoods { get; set; }
}
