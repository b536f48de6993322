using System.Globalization;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Whether a player is online, and in a match.</summary>
[Flags]
public enum PlayerOnlineState
{
    Offline = 0,
    Online = 1,
    InGame = 2,
}

/// <summary>One player's presence, kept up to date. Setting a property changes it here at once, then in the database.</summary>
public sealed class PlayerReference : IDisposable
{
    /// <summary>The match id of a player who is in no match.</summary>
    public const string NoMatch = "0";

    private readonly DatabaseListeners _listeners = new();
    private readonly List<(string Key, string SquadId)> _invites = [];
    private readonly Dictionary<int, PlayerSeasonReference> _seasons = [];
    private PlayerOnlineState _state;
    private string _squadId = "";
    private string _region = "";
    private string _matchId = "";

    // What this client has last written about its own player.
    private PlayerOnlineState _writtenState;
    private string _writtenMatchId = NoMatch;

    public PlayerReference(IRealtimeDatabaseService service, string backendId)
    {
        BackendId = backendId;
        Reference = service.RootReference.Child("Players").Child(backendId);
        _listeners.OnChildAdded(SquadInvitesReference, OnInviteAdded);
        _listeners.OnChildRemoved(SquadInvitesReference, OnInviteRemoved);
        _listeners.OnValue(SquadInvitesReference, OnInvitesChanged);
        _listeners.OnValue(OnlineStateReference, OnStateChanged);
        _listeners.OnValue(SquadIdReference, snapshot => Change(ref _squadId, TextOf(snapshot)));
        _listeners.OnValue(PlayerRegionReference, snapshot => Change(ref _region, TextOf(snapshot)));
        _listeners.OnValue(MatchIDReference, snapshot => Change(ref _matchId, TextOf(snapshot)));
    }

    public BrakkaAction<PlayerReference> OnChange { get; } = new();

    public string BackendId { get; }
    public DatabaseReference Reference { get; }
    public DatabaseReference OnlineStateReference => Reference.Child("State");
    public DatabaseReference SquadIdReference => Reference.Child("SquadID");
    public DatabaseReference SquadInvitesReference => Reference.Child("SquadInvites");
    public DatabaseReference PlayerRegionReference => Reference.Child("Region");
    public DatabaseReference MatchIDReference => Reference.Child("matchId");

    public PlayerOnlineState State { get => _state; set => SetState(value); }
    public string SquadId { get => _squadId; set => SetSquadID(value); }
    public string Region { get => _region; set => SetRegion(value); }
    public string MatchId { get => _matchId; set => SetMatchID(value); }
    public bool InSquad => _squadId.Length > 0;

    /// <summary>The ids of the squads that have invited the player, oldest invite first.</summary>
    public IEnumerable<string> SquadInvites => _invites.Select(static invite => invite.SquadId);

    public void SetState(PlayerOnlineState newState) => OnlineStateReference.SetValue((int)(_state = _writtenState = newState));

    public void SetSquadID(string squadID) => SquadIdReference.SetValue(_squadId = squadID);

    public void SetRegion(string region) => PlayerRegionReference.SetValue(_region = region);

    public void SetMatchID(string matchID) => MatchIDReference.SetValue(_matchId = _writtenMatchId = matchID);

    public void AddSquadInvite(string squadID) => SquadInvitesReference.Push().SetValue(squadID);

    public void RemoveSquadInvite(string squadID)
    {
        if (_invites.Find(invite => invite.SquadId == squadID).Key is { } key)
            SquadInvitesReference.Child(key).RemoveValue();
    }

    public void ClearSquadInvites() => SquadInvitesReference.RemoveValue();

    /// <summary>Has the server show this player as gone when the connection ends, however it ends.</summary>
    public void CleanPlayerOnDisconnect()
    {
        OnlineStateReference.SetOnDisconnect((int)PlayerOnlineState.Offline);
        SquadIdReference.SetOnDisconnect("");
        SquadInvitesReference.RemoveOnDisconnect();
        MatchIDReference.SetOnDisconnect(NoMatch);
    }

    public void CancelPendingOnDisconnects()
    {
        foreach (var node in new[] { OnlineStateReference, SquadIdReference, SquadInvitesReference, MatchIDReference })
            node.CancelOnDisconnect();
    }

    public PlayerSeasonReference GetPlayerSeasonReference(int season)
    {
        if (!_seasons.TryGetValue(season, out var reference))
            _seasons[season] = reference = new PlayerSeasonReference(this, season);
        return reference;
    }

    public void Dispose()
    {
        _listeners.RemoveAll();
        _invites.Clear();
        _seasons.Clear();
    }

    private static string TextOf(DataSnapshot snapshot) => Convert.ToString(snapshot.Value, CultureInfo.InvariantCulture) ?? "";

    private void Change<T>(ref T cache, T value)
    {
        cache = value;
        OnChange.Invoke(this);
    }

    private void OnStateChanged(DataSnapshot snapshot)
    {
        if (snapshot.Value is not (null or long))
        {
            Log.Warning($"Failed to update Player OnlineState due to exception. \nRaw Value:{snapshot.GetRawJsonValue()}\nException:It is no whole number.");
            return;
        }
        var state = (PlayerOnlineState)(snapshot.Value as long? ?? 0);
        if (state == PlayerOnlineState.Offline && _writtenState != PlayerOnlineState.Offline)
        {
            // The server has cleaned up after an earlier connection, but this player is still here.
            SetState(state = _writtenState);
            SetMatchID(_writtenMatchId);
            CleanPlayerOnDisconnect();
        }
        Change(ref _state, state);
    }

    private void OnInviteAdded(DataSnapshot invite)
    {
        if (invite.Value is not string squadId)
        {
            Log.Warning($"Failed to add Invite from  squad to player due to exception. \nRaw Key:{invite.Key} \nRaw Value:{invite.GetRawJsonValue()}");
            return;
        }
        _invites.Add((invite.Key, squadId));
        OnChange.Invoke(this);
    }

    private void OnInviteRemoved(DataSnapshot removed)
    {
        _invites.RemoveAll(invite => invite.Key == removed.Key);
        OnChange.Invoke(this);
    }

    private void OnInvitesChanged(DataSnapshot invites)
    {
        if (invites.Exists)
            return;
        _invites.Clear();
        OnChange.Invoke(this);
    }
}
