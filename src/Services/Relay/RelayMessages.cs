namespace Thornmaw.Services;

// Raise Version in Directory.Build.props when a game or server of before would misread a change here: servers refuse games of another version.

// What a client asks.

internal sealed record Ping : IMessage;

internal sealed record ListRooms(string Lobby, string? Filter) : IMessage;

internal sealed record ListLobbies : IMessage;

/// <summary>One request for making a room, joining it, and both at once, so that two players who come together meet.</summary>
/// <param name="Options">How to make the room when it doesn't exist; null only joins.</param>
internal sealed record EnterRoom(
    string? Name, bool MayJoin, string Lobby, RoomOptions? Options, string[] ExpectedUsers, string Nickname, PropertyTable Properties) : IMessage;

/// <param name="IsByItself">The game comes back after a lost connection, and no player has asked for it.</param>
internal sealed record RejoinRoom(string Name, bool IsByItself = false) : IMessage;

/// <summary>Whether the player may come back to a match that runs in that room; answered by true or false.</summary>
internal sealed record FindSeat(string Room) : IMessage;

/// <param name="MayComeBack">The seat is kept, as after a lost connection.</param>
internal sealed record LeaveRoom(bool MayComeBack) : IMessage;

internal sealed record ChangeRoom(PropertyTable Changes, bool? IsOpen = null, bool? IsVisible = null) : IMessage;

internal sealed record ChangePlayer(PropertyTable Changes, string? Nickname = null) : IMessage;

internal sealed record ChangeTeam(RelayTeam Team) : IMessage;

internal sealed record RaiseEvent(int Code, object? Content, bool ToAll, bool IsCached) : IMessage;

internal sealed record CallMethod(string Target, string Method, IReadOnlyList<object?> Arguments, bool ToAll) : IMessage;

internal sealed record StartMatch(int[] Actors, object? Configuration) : IMessage;

// What the server answers.

internal sealed record Pong(string Region, double ServerTime, int DatagramPort);

/// <param name="Match">The match that runs there already.</param>
internal sealed record RoomState(
    string Name, RoomOptions Options, int OwnActor, int MasterActor, MemberState[] Members, EventRaised[] CachedEvents, MatchStarted? Match);

/// <param name="Account">Empty where the room doesn't publish it.</param>
internal sealed record MemberState(int Actor, string Account, string Nickname, RelayTeam Team, bool IsActive, PropertyTable Properties);

// What the server tells a room.

internal sealed record PlayerJoined(MemberState Member) : IMessage;

internal sealed record PlayerLeft(int Actor, bool MayComeBack) : IMessage;

internal sealed record MasterChanged(int Actor) : IMessage;

internal sealed record RoomChanged(PropertyTable Changes, bool IsOpen, bool IsVisible) : IMessage;

internal sealed record PlayerChanged(int Actor, PropertyTable Changes, string Nickname) : IMessage;

internal sealed record TeamChanged(int Actor, RelayTeam Team) : IMessage;

internal sealed record EventRaised(int Code, object? Content, int Sender) : IMessage;

internal sealed record MethodCalled(string Target, string Method, IReadOnlyList<object?> Arguments, int Sender) : IMessage;

/// <param name="Ticket">Identifies this member's seat in datagrams.</param>
/// <param name="Key">Encrypts the datagrams.</param>
internal sealed record MatchStarted(string Id, int[] Actors, object? Configuration, long Ticket, byte[] Key) : IMessage;
