using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>The services that a match uses. Null until the program connects to its server.</summary>
public static class MatchServices
{
    static MatchServices() => GameLoop.WasReset += static () => Relay = null;

    public static RelayClient? Relay { get; set; }
}
