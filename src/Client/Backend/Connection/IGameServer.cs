using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>The server that a run plays on: the built-in one, or one on another machine.</summary>
public interface IGameServer : IDisposable
{
    /// <summary>What no other server can prove to be. Sign-in secrets are derived from it.</summary>
    string Identity { get; }

    /// <summary>What a player can do when the server cannot be reached.</summary>
    string Advice { get; }

    ServerRoute Route { get; }

    TimeProvider Time => TimeProvider.System;

    /// <summary>Called in every frame before answers are delivered, for a server without a thread of its own.</summary>
    void Step() { }
}
