using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>What a squad is doing.</summary>
public enum SquadState
{
    Disbanded,
    Forming,
    FindRoom,
    JoinRoom,
    MatchMake,
    GamePlay,
    Results,
}

/// <summary>Why a player is no longer in a squad.</summary>
public enum DisbandReason
{
    Left,
    Kicked,
    Disbanded,
    ChangedSquad,
}

/// <summary>The party of friends with whom the player enters matchmaking.</summary>
public interface ISquadService
{
    BrakkaAction SquadCreated { get; }
    BrakkaAction<DisbandReason> SquadDisbanded { get; }

    /// <summary>The player's id and place in the squad, as in the next two.</summary>
    BrakkaAction<string, int> SquadMemberInvited { get; }

    BrakkaAction<string, int> SquadMemberJoined { get; }
    BrakkaAction<string, int> SquadMemberLeft { get; }
    BrakkaAction<SquadState> SquadStateChangedResult { get; }

    bool InSquad { get; }
    string? SquadID { get; }
    SquadReference? Squad { get; }
    SquadState SquadState { get; }
    int SquadSize { get; }
    string? SquadLeader { get; }
    IEnumerable<string>? CurrentSquadMembers { get; }
    IEnumerable<string>? JoinedSquadMembers { get; }

    bool IsInSquad(string playerId);
    bool IsInSquad(PlayerReference player) => IsInSquad(player.BackendId);
    bool HasSeatInSquad(string playerId);
    bool HasSeatInSquad(PlayerReference player) => HasSeatInSquad(player.BackendId);
    void LeaveSquad();
}

/// <summary>What only the leader of a squad does.</summary>
public interface ISquadLeaderService : ISquadService
{
    bool IsSquadLeader { get; }

    /// <summary>The new squad's id; empty when none was made.</summary>
    string CreateNewSquad(int capacity);

    bool InvitePlayer(string playerId);
    bool KickPlayer(string playerId);
    void SetSquadState(SquadState state);
    void DisbandSquad();
}

/// <summary>Invitations to the squads of others.</summary>
public interface ISquadInviteService : ISquadService
{
    /// <summary>The ids of the squads that have invited the player.</summary>
    BrakkaAction<IReadOnlyList<string>> LocalPlayerInvited { get; }

    bool IsListening { get; }
    bool HasInvites { get; }
    IEnumerable<string> PendingInvites { get; }

    void StartListening();
    void StopListening();
    bool AcceptSquadInvite(string squadId);
    void RejectSquadInvite(string squadId);
}
