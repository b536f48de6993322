using ZindleTools.Events;

namespace Thornmaw.Client;

/// <summary>The steps of matchmaking as the player is told them.</summary>
public enum UiMatchStates
{
    LookingForGroup,
    PopulatingGroupBots,
    LookingForMatchPlayers,
    WaitingForMatchPlayers,
    JoiningMatchRoom,
    PopulatingMatchBots,
    ReadyForGame,
    StartGame,
    ConnectingToSquad,
    InSquad,
}

/// <summary>What a notification of matchmaking is about.</summary>
public enum NotifyType
{
    Timer,
    Publish,
    CurrentState,
    GroupListChange,
    GameListChange,
    Error,
}

/// <summary>What went wrong between the client and the relay.</summary>
public enum ErrorEventType
{
    MatchFailedConnection,
    Disconnected,
}

/// <summary>Carries the notifications of matchmaking to those who listen.</summary>
public sealed class NotifyEvent<T> : ZindleEvent<NotifyType, T>;

/// <summary>What a notification of matchmaking says.</summary>
public abstract record PublishEvent;

/// <summary>Matchmaking has reached another step.</summary>
public sealed record StatePublishEvent(UiMatchStates State) : PublishEvent;

/// <summary>Who else is in the player's group: the other humans by their seats, and the bots.</summary>
public sealed record RoomStatePublishEvent(IReadOnlyDictionary<string, PlayerRoomState> Players, IReadOnlyList<MockRelayPlayer> Bots) : PublishEvent;

/// <summary>The relay was lost, or has refused the player.</summary>
public sealed record PublishErrorEvent(ErrorEventType ErrorType) : PublishEvent;

/// <summary>Another member of the player's group; name and skin are missing until the member has published them.</summary>
/// <param name="Key">The member's seat.</param>
public sealed record PlayerRoomState(string Id, string Key, string? DisplayName, string? Skin)
{
    public bool IsComplete() => Id != "" && !string.IsNullOrEmpty(DisplayName) && !string.IsNullOrEmpty(Skin);
}
