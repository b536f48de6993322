using Thornmaw.Engine;
using Thornmaw.Utilities;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Squads are switched off: the player is never in one, and friends meet by pressing Battle at the same time.</summary>
public sealed class SquadService : ISquadLeaderService, ISquadInviteService
{
    [Inject] public IRealtimeDatabaseService RealtimeDatabaseService { get; set; } = null!;

    public BrakkaAction SquadCreated { get; } = new();
    public BrakkaAction<DisbandReason> SquadDisbanded { get; } = new();
    public BrakkaAction<string, int> SquadMemberInvited { get; } = new();
    public BrakkaAction<string, int> SquadMemberJoined { get; } = new();
    public BrakkaAction<string, int> SquadMemberLeft { get; } = new();
    public BrakkaAction<SquadState> SquadStateChangedResult { get; } = new();
    public BrakkaAction<IReadOnlyList<string>> LocalPlayerInvited { get; } = new();

    public bool InSquad => false;
    public string? SquadID => null;
    public SquadReference? Squad => null;
    public SquadState SquadState => SquadState.Disbanded;
    public int SquadSize => 0;
    public string? SquadLeader => null;
    public IEnumerable<string>? CurrentSquadMembers => null;
    public IEnumerable<string>? JoinedSquadMembers => null;
    public bool IsSquadLeader => false;
    public bool IsListening => false;
    public bool HasInvites => false;
    public IEnumerable<string> PendingInvites => RealtimeDatabaseService.LocalPlayerReference?.SquadInvites ?? [];

    public bool IsInSquad(string playerId) => false;

    public bool HasSeatInSquad(string playerId) => false;

    public string CreateNewSquad(int capacity) => "";

    public bool InvitePlayer(string playerId) => Refuse();

    public bool KickPlayer(string playerId) => Refuse();

    public bool AcceptSquadInvite(string squadId) => false;

    public void RejectSquadInvite(string squadId) { }

    public void LeaveSquad() { }

    public void SetSquadState(SquadState state) { }

    public void DisbandSquad() { }

    public void StartListening() { }

    public void StopListening() { }

    private static bool Refuse()
    {
        Log.Error("Squad Invites are disabled in this build!");
        return false;
    }
}
