using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Gives a match access to the relay, which is null before the program has booted.</summary>
public static class MatchServices
{
    static MatchServices() => GameLoop.WasReset += static () => Relay = null;

    public static RelayClient? Relay { get; set; }
}
