using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Records what players do, for the people who run the game.</summary>
public interface IEventLog
{
    /// <summary>False while nobody is signed in.</summary>
    bool IsOpen { get; }

    Promise WritePlayerEvent(PlayerEventRequest request);

    /// <summary>An event of the game as a whole, kept without the player's id.</summary>
    Promise WriteTitleEvent(PlayerEventRequest request);
}

/// <summary>The event log of the server that the player chose. Telemetry and analytics go here and nowhere else.</summary>
public sealed class ServerEventLog(ServerConnection connection) : IEventLog
{
    public bool IsOpen => connection.IsSignedIn;

    public Promise WritePlayerEvent(PlayerEventRequest request) => PromiseCloudScript.Call("WritePlayerEvent", request);

    public Promise WriteTitleEvent(PlayerEventRequest request) => PromiseCloudScript.Call("WriteTitleEvent", request);
}
