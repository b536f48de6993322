using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>What a match reaches outside of itself. The program puts them here when it starts; alone there may be none.</summary>
public static class MatchServices
{
    static MatchServices() => GameLoop.WasReset += static () => Relay = null;

    public static RelayClient? Relay { get; set; }
}
