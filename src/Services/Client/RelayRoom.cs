namespace Thornmaw.Services;

/// <summary>The room that the client is in.</summary>
public sealed class RelayRoom
{
    private readonly RelayClient _client;
    private readonly SortedDictionary<int, RelayPlayer> _players = [];

    internal RelayRoom(RelayClient client, List<object?> value, RelayPlayer local)
    {
        _client = client;
        Name = (string)value[0]!;
        var options = RoomOptions.FromValue(value[1]);
        (IsOpen, IsVisible, MaxPlayers, CustomProperties) = (options.IsOpen, options.IsVisible, options.MaxPlayers, options.CustomRoomProperties);
        var own = (int)value[2]!;
        MasterActor = (int)value[3]!;
        foreach (var entry in ((List<object?>)value[4]!).Cast<List<object?>>())
        {
            var player = (int)entry[0]! == own ? local : new RelayPlayer(0, isLocal: false);
            player.Read(entry);
            _players[player.ActorNumber] = player;
        }
    }

    public string Name { get; }
    public int MaxPlayers { get; }
    public PropertyTable CustomProperties { get; }
    public bool IsOpen { get; internal set; }
    public bool IsVisible { get; internal set; }

    /// <summary>In the order of their numbers, those who may come back among them.</summary>
    public IReadOnlyCollection<RelayPlayer> Players => _players.Values;

    /// <summary>Players that are there now.</summary>
    public int PlayerCount => _players.Values.Count(player => !player.IsInactive);

    internal int MasterActor { get; set; }

    public RelayPlayer? Find(int actor) => _players.GetValueOrDefault(actor);

    /// <summary>Merges the table into the room's, here at once and on every machine soon; nothing removes a key.</summary>
    public void SetCustomProperties(PropertyTable changes) => _client.SetRoomProperties(changes);

    /// <summary>Opens or closes the room to newcomers and to the lobby's list.</summary>
    public void SetAccess(bool isOpen, bool isVisible) => _client.SetRoomAccess(isOpen, isVisible);

    internal void Add(RelayPlayer player) => _players[player.ActorNumber] = player;

    internal void Remove(int actor) => _players.Remove(actor);
}

/// <summary>A room in a lobby's list.</summary>
public sealed record RoomInfo(string Name, int PlayerCount, int MaxPlayers, PropertyTable CustomProperties);

/// <summary>How busy a lobby is.</summary>
public sealed record LobbyInfo(string Name, int PlayerCount, int RoomCount);
