using Thornmaw.Lockstep;

namespace Thornmaw.Client;

/// <summary>A member of the relay room.</summary>
public interface IRelayPlayer
{
    /// <summary>From 1; -1 outside a room.</summary>
    int ActorNumber { get; }

    string NickName { get; }
}

/// <summary>What a match needs of the connection to the relay.</summary>
public interface IRelay
{
    bool IsConnected { get; }
    bool InRoom { get; }
    string RoomName { get; }
    int MaxPlayers { get; }
    IRelayPlayer LocalPlayer { get; }
    IReadOnlyList<IRelayPlayer> Players { get; }

    /// <summary>The way for the match's inputs, beside the ordered messages of the room.</summary>
    ICommunicator OpenSession();
}

/// <summary>Takes down what happens to the player, for those who look after the game.</summary>
public interface IPlayerEvents
{
    void WritePlayerEvent(string eventName, IReadOnlyDictionary<string, object?> value);
}

/// <summary>What a match reaches outside of itself. The program puts them here when it starts; alone there may be none.</summary>
public static class MatchServices
{
    public static IRelay? Relay { get; set; }
    public static IPlayerEvents? Telemetry { get; set; }

    /// <summary>
    /// Gives the start configuration that a stored replay was played with, its recorded input included; the given one when
    /// there is no such replay.
    /// </summary>
    public static Func<string, Simulation.RuntimeConfig, Simulation.RuntimeConfig>? LoadReplay { get; set; }
}
