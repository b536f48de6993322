namespace Thornmaw.Services;

/// <summary>The room that the client is in.</summary>
public sealed class RelayRoom
{
    private readonly RelayClient _client;
    private readonly SortedDictionary<int, RelayPlayer> _players = [];

    /// <summary>The room as the server has it, without what this machine has only asked for.</summary>
    private RoomChanged _confirmed;

    private int _changesAsked;

    internal RelayRoom(RelayClient client, RoomState state, RelayPlayer local)
    {
        var options = state.Options;
        (_client, Name, MasterActor) = (client, state.Name, state.MasterActor);
        (IsOpen, IsVisible, MaxPlayers, CustomProperties) = (options.IsOpen, options.IsVisible, options.MaxPlayers, options.CustomRoomProperties);
        _confirmed = new(new(CustomProperties), IsOpen, IsVisible);
        foreach (var member in state.Members)
        {
            var player = member.Actor == state.OwnActor ? local : new RelayPlayer(0, isLocal: false);
            player.Read(member);
            _players[player.ActorNumber] = player;
        }
    }

    public string Name { get; }
    public int MaxPlayers { get; }
    public PropertyTable CustomProperties { get; }
    public bool IsOpen { get; internal set; }
    public bool IsVisible { get; internal set; }

    /// <summary>In the order of their numbers, including players who have dropped out and may come back.</summary>
    public IReadOnlyCollection<RelayPlayer> Players => _players.Values;

    /// <summary>Players that are there now.</summary>
    public int PlayerCount => _players.Values.Count(player => !player.IsInactive);

    /// <summary>This machine has asked for a change of the room that the server hasn't answered yet.</summary>
    public bool IsChanging => _changesAsked > 0;

    internal int MasterActor { get; set; }

    public RelayPlayer? Find(int actor) => _players.GetValueOrDefault(actor);

    /// <summary>Merges the table into the room's, here at once and elsewhere soon; null removes a key. Master only.</summary>
    public void SetCustomProperties(PropertyTable changes)
    {
        // Callers may pass the room's own table, from which the merge removes the nulls that the other machines need.
        var copy = new PropertyTable(changes);
        CustomProperties.Merge(copy);
        Ask(new(copy));
    }

    /// <summary>Opens or closes the room to newcomers, and shows or hides it in the lobby. Master only.</summary>
    public void SetAccess(bool isOpen, bool isVisible)
    {
        (IsOpen, IsVisible) = (isOpen, isVisible);
        Ask(new([], isOpen, isVisible));
    }

    internal void Apply(RoomChanged change)
    {
        _confirmed.Changes.Merge(change.Changes);
        _confirmed = change with { Changes = _confirmed.Changes };
        CustomProperties.Merge(change.Changes);
        (IsOpen, IsVisible) = (change.IsOpen, change.IsVisible);
    }

    internal void Add(RelayPlayer player) => _players[player.ActorNumber] = player;

    internal void Remove(int actor) => _players.Remove(actor);

    private void Ask(ChangeRoom change)
    {
        _changesAsked++;
        _client.ChangeRoom(change, () => _changesAsked--, TakeBack);
    }

    private void TakeBack(ServiceError refusal)
    {
        _changesAsked--;
        CustomProperties.Clear();
        CustomProperties.Merge(_confirmed.Changes);
        (IsOpen, IsVisible) = (_confirmed.IsOpen, _confirmed.IsVisible);
    }
}

/// <summary>A room in a lobby's list.</summary>
public sealed record RoomInfo(string Name, int PlayerCount, int MaxPlayers, PropertyTable CustomProperties);

/// <summary>How busy a lobby is.</summary>
public sealed record LobbyInfo(string Name, int PlayerCount, int RoomCount);
