using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>The server that the game plays on: the built-in one, or one on another machine.</summary>
public interface IGameServer : IDisposable
{
    /// <summary>
    /// Identities that only this server can prove, the most permanent first. Sign-in secrets are derived from them. Those of a
    /// server on another machine are unknown until it has been reached.
    /// </summary>
    IReadOnlyList<string> Names { get; }

    /// <summary>Tells the player why there is no connection to the server, and what can be done about it.</summary>
    string Explain(ServiceError failure);

    ServerRoute Route { get; }

    TimeProvider Time => TimeProvider.System;

    /// <summary>Called in every frame before answers are delivered, for a server without a thread of its own.</summary>
    void Step() { }
}
