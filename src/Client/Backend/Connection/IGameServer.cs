using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>The server that a run plays on: the built-in one, or one on another machine.</summary>
public interface IGameServer : IDisposable
{
    /// <summary>
    /// What no other server can prove to be, the most lasting first. Sign-in secrets are derived from it. A server on another
    /// machine has none before it was reached.
    /// </summary>
    IReadOnlyList<string> Names { get; }

    /// <summary>Tells the player why there is no line to the server, and what can be done about it.</summary>
    string Explain(ServiceError failure);

    ServerRoute Route { get; }

    TimeProvider Time => TimeProvider.System;

    /// <summary>Called in every frame before answers are delivered, for a server without a thread of its own.</summary>
    void Step() { }
}
