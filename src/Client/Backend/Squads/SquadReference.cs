using System.Collections;
using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Follows one squad's record in the realtime database; enumerating it gives the members' player ids, the leader first.</summary>
public sealed class SquadReference : IEnumerable<string>, IDisposable
{
    public const string ROOT_PATH = $"{MatchRecords.Matches}/{MatchRecords.Groups}";
    public const string MAXSIZE_PATH = "MaxSquadSize";
    public const string SQUADSTATE_PATH = "SquadState";
    public const string MEMBER_ID_PATH = "MemberIds";

    public static readonly IReadOnlyList<string> INDEX_TO_PATH = MatchRecords.Seats;
    public static readonly IReadOnlyDictionary<string, int> PATH_TO_INDEX = INDEX_TO_PATH.Index().ToDictionary(seat => seat.Item, seat => seat.Index);

    private readonly IRealtimeDatabaseService _database;
    private readonly DatabaseReference _squad;
    private readonly DatabaseReference _memberIds;
    private readonly List<(string Key, PlayerReference Player)> _members = [];
    private int _maxSquadSize;
    private SquadState _squadState;
    private bool _watchesForDisbanding;

    /// <summary>Creates a new squad. Until it has had a member, a missing record doesn't mean that it was disbanded.</summary>
    public SquadReference(IRealtimeDatabaseService database) : this(database, database.RootReference.Child(ROOT_PATH).Push()) { }

    public SquadReference(IRealtimeDatabaseService database, string squadId) : this(database, database.RootReference.Group(squadId)) => WatchForDisbanding();

    private SquadReference(IRealtimeDatabaseService database, DatabaseReference squad)
    {
        (_database, _squad, _memberIds) = (database, squad, squad.Child(MEMBER_ID_PATH));
        _memberIds.ChildAdded += OnMemberAdded;
        _memberIds.ChildRemoved += OnMemberRemoved;
        squad.Child(MAXSIZE_PATH).ValueChanged += OnMaxSizeChanged;
        squad.Child(SQUADSTATE_PATH).ValueChanged += OnStateChanged;
    }

    /// <summary>The squad, the member's place in it and the player's id, as in the next two.</summary>
    public event Action<SquadReference, int, string>? OnSquadMemberAdded;

    public event Action<SquadReference, int, string>? OnSquadMemberRemoved;

    /// <summary>A member has accepted the invitation.</summary>
    public event Action<SquadReference, int, string>? OnPlayerJoined;

    public event Action<SquadReference>? OnSquadDisbanded;
    public event Action<SquadReference, int>? OnSquadMaxSizeChanged;
    public event Action<SquadReference, SquadState>? OnSquadStateChanged;

    public string SquadID => _squad.Key;
    public int SquadSize => _members.Count;
    public string SquadLeaderID => this.FirstOrDefault("");
    public IEnumerable<string> JoinedPlayers => _members.Where(member => member.Player.SquadId == SquadID).Select(static member => member.Player.BackendId);

    public int MaxSquadSize
    {
        get => _maxSquadSize;
        set => SetSquadSize(value);
    }

    public SquadState SquadState
    {
        get => _squadState;
        set => SetSquadState(value);
    }

    public string this[int index] => _members[index].Player.BackendId;

    public bool HasSeat(string playerId) => IndexOf(playerId) >= 0;

    public void AddPlayer(string playerId, bool sendInvite)
    {
        if (SquadSize >= _maxSquadSize)
        {
            Log.Error("Squad is already at max capacity");
            return;
        }
        // The invitation goes first: a member without one counts as having declined.
        if (sendInvite)
            _database.GetPlayerReference(playerId).AddSquadInvite(SquadID);
        _memberIds.Push().SetValue(playerId);
    }

    public void RemovePlayer(string playerId)
    {
        if (NodeOf(playerId) is not { } node)
            return;
        Release(_database.GetPlayerReference(playerId));
        node.CancelOnDisconnect();
        node.RemoveValue();
    }

    public void Disband()
    {
        foreach (var (key, player) in _members)
        {
            _memberIds.Child(key).CancelOnDisconnect();
            Release(player);
        }
        _squad.RemoveValue();
    }

    public void DisbandOnDisconnect() => _squad.RemoveOnDisconnect();

    public void RemovePlayerOnDisconnect(string playerId) => NodeOf(playerId)?.RemoveOnDisconnect();

    public void SetSquadSize(int size)
    {
        _squad.Child(MAXSIZE_PATH).SetValue(_maxSquadSize = size);
        OnSquadMaxSizeChanged?.Invoke(this, size);
    }

    public void SetSquadState(SquadState state)
    {
        _squad.Child(SQUADSTATE_PATH).SetValue((int)(_squadState = state));
        OnSquadStateChanged?.Invoke(this, state);
    }

    public IEnumerator<string> GetEnumerator() => _members.Select(static member => member.Player.BackendId).GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public void Dispose()
    {
        _squad.ValueChanged -= OnSquadChanged;
        _memberIds.ChildAdded -= OnMemberAdded;
        _memberIds.ChildRemoved -= OnMemberRemoved;
        _squad.Child(MAXSIZE_PATH).ValueChanged -= OnMaxSizeChanged;
        _squad.Child(SQUADSTATE_PATH).ValueChanged -= OnStateChanged;
        ReleaseAll();
    }

    private static void Warn(string failure, DataSnapshot value) => Log.Warning($"{failure} due to exception. \nRaw Value:{value.GetRawJsonValue()}");

    private int IndexOf(string playerId) => _members.FindIndex(member => member.Player.BackendId == playerId);

    private DatabaseReference? NodeOf(string playerId) => IndexOf(playerId) is >= 0 and var index ? _memberIds.Child(_members[index].Key) : null;

    private void WatchForDisbanding()
    {
        if (!_watchesForDisbanding)
            _squad.ValueChanged += OnSquadChanged;
        _watchesForDisbanding = true;
    }

    private void OnMemberAdded(DataSnapshot member)
    {
        WatchForDisbanding();
        if (member.Value is not string playerId)
        {
            Warn("Failed to Add Player to squad", member);
            return;
        }
        var (player, index) = (_database.GetPlayerReference(playerId), SquadSize);
        _members.Add((member.Key, player));
        OnSquadMemberAdded?.Invoke(this, index, playerId);
        if (player.SquadId == SquadID)
            OnPlayerJoined?.Invoke(this, index, playerId);
        else
            player.OnChange.AddListener(OnInvitedPlayerChanged);
    }

    private void OnMemberRemoved(DataSnapshot member)
    {
        if (member.Value is not string playerId)
        {
            Warn("Failed to remove Player from squad", member);
            return;
        }
        var index = _members.FindIndex(known => known.Key == member.Key);
        if (index >= 0)
            _members.RemoveAt(index);
        Release(_database.GetPlayerReference(playerId));
        OnSquadMemberRemoved?.Invoke(this, index, playerId);
    }

    private void OnInvitedPlayerChanged(PlayerReference player)
    {
        if (player.SquadId == SquadID)
        {
            Release(player);
            OnPlayerJoined?.Invoke(this, IndexOf(player.BackendId), player.BackendId);
        }
        else if (!player.SquadInvites.Contains(SquadID))
            RemovePlayer(player.BackendId);
    }

    private void OnSquadChanged(DataSnapshot squad)
    {
        if (squad.Exists)
            return;
        ReleaseAll();
        OnSquadDisbanded?.Invoke(this);
    }

    private void OnMaxSizeChanged(DataSnapshot size) => TakeNumber(size, "MaxSquadSize", value =>
    {
        _maxSquadSize = value;
        OnSquadMaxSizeChanged?.Invoke(this, _maxSquadSize);
    });

    private void OnStateChanged(DataSnapshot state) => TakeNumber(state, "Squad State", value =>
    {
        _squadState = (SquadState)value;
        OnSquadStateChanged?.Invoke(this, _squadState);
    });

    private static void TakeNumber(DataSnapshot field, string name, Action<int> take)
    {
        if (field.Value is long value)
            take((int)value);
        else if (field.Exists)
            Warn($"Failed to Update {name} for squad", field);
    }

    private void Release(PlayerReference player)
    {
        player.OnChange.RemoveListener(OnInvitedPlayerChanged);
        player.RemoveSquadInvite(SquadID);
    }

    private void ReleaseAll()
    {
        foreach (var (_, player) in _members)
            Release(player);
        _members.Clear();
    }
}
