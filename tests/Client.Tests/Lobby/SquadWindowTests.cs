using Corvane.Bloomet.Context;
using Thornmaw.Engine;
using Thornmaw.Utilities;
using Xunit;

namespace Thornmaw.Client.Tests.Lobby;

/// <summary>The game's own service forms no squads, so the screens are given one that does.</summary>
public sealed class SquadWindowTests : OnlineGame
{
    private readonly WillingSquad _squad = new();

    private static SquadWindow Window => Objects.Find<SquadWindow>()!;

    private static List<SquadSlot> Slots => Window.SceneObject.GetComponentsInChildren<SquadSlot>();

    [Fact]
    public void TheLeaderSeesTheMembersKicksInvitesAndSearches()
    {
        var member = Open(leads: true);
        Until(static () => Slots[1].NickName.Value == "Ib");
        Assert.Equal($"In {Account.DisplayName}'s squad", Window.SquadStatusText.Value);
        WhileSeated(() => Slots[1].LoadToUI(Slots[1].Contract));
        Assert.Equal(["IN PARTY", "INVITED", ""], Slots.Select(static slot => slot.playerStatusText.Value));
        Click("Second/Kick");

        var friend = Server.AddPlayer("Jo");
        Await(PromiseCloudScript.AddFriend(friend.Accounts.BackendId));
        Click("Squad/Switch");
        Click("Items/Add");
        Assert.Equal([$"kick {member}"], _squad.Calls);
        friend.Database.Root.Child("Players").Child(friend.Accounts.BackendId).Child("State").SetValue(1);
        Frames(4);
        Click("Items/Add");
        Assert.Equal($"invite {friend.Accounts.BackendId}", _squad.Calls[^1]);

        Click("Squad/Find");
        Until(static () => Windows.IsActive("MatchLobbyNew"), 2);
        Assert.Equal(["FindRoom", "JoinRoom"], _squad.Calls[^2..]);
    }

    [Fact]
    public void AMemberOnlyWatchesAndIsToldOfBeingKicked()
    {
        Open(leads: false);
        Until(static () => Slots[1].NickName.Value == "Ib");
        Assert.All(["Squad/Find", "Squad/Switch", "Kick", "RecentTab"], static control => Assert.Null(Find(control)));
        var loads = Server.CountRequests("FetchUserInfoRequest");
        for (var i = 0; i < 3; i++)
            _squad.SquadMemberJoined.Invoke("", 0);
        Frames(20);
        Assert.Equal(loads + 2, Server.CountRequests("FetchUserInfoRequest"));

        _squad.SquadDisbanded.Invoke(DisbandReason.Kicked);

        Assert.Equal("Kicked", Popup!.MessageTitle!.Value);
        Assert.NotNull(Find("RecentTab"));
    }

    [Fact]
    public void AnInvitationNamesTheLeaderAndOneWithoutASquadClosesItself()
    {
        Open(leads: true);
        WhileSeated(() => Invite("nowhere", _squad.SquadID));
        Until(static () => Popup!.MessageBody!.Value == $"{Account.DisplayName} has invited you to join a squad.", 1);
        Click("Buttons/Accept");
        Assert.Equal([$"accept {_squad.SquadID}"], _squad.Calls);
        Assert.Null(Popup);

        Invite("nowhere");
        Seconds(1.8f);
        Assert.True(Popup is not null && Find("Buttons/Accept") is null);
        Until(static () => Popup is null, 0.5f);

        void Invite(params string[] ids) => Get<MessageManager>().ShowMessage(
            MessageType.SquadInboxAdded, new SquadInboxAddedMessageData { Title = "Squad invitation", inviteService = _squad, SquadIds = ids });
    }

    /// <summary>Opens the friends screen in a squad of two; gives the other's id.</summary>
    private string Open(bool leads)
    {
        SignIn();
        var member = Server.AddPlayer("Ib").Accounts.BackendId;
        Get<IRealtimeDatabaseService>().LocalPlayerReference!.SquadId = _squad.SquadID;
        (_squad.Members, _squad.IsSquadLeader) = ([Account.BackendId!, member], leads);
        var bindings = ((StandardContext)Objects.Find<HeaderView>()!.ParentContextView!.Context!).InjectionBinder;
        bindings.Bind<ISquadService>().ToValue(_squad);
        bindings.Bind<ISquadLeaderService>().ToValue(_squad);
        Click("Navigation/Friends");
        return member;
    }

    /// <summary>The server refuses the record of a squad. While it says nothing, the client believes its own writes.</summary>
    private void WhileSeated(Action act)
    {
        var record = Get<IRealtimeDatabaseService>().GetSquadReference(_squad.SquadID);
        Frames(4);
        Server.IsSilent = true;
        record.MaxSquadSize = 3;
        foreach (var member in _squad.Members)
            record.AddPlayer(member, sendInvite: false);
        Frames(2);
        act();
        Server.IsSilent = false;
    }

    private sealed class WillingSquad : ISquadLeaderService, ISquadInviteService
    {
        public List<string> Calls { get; } = [];
        public BrakkaAction SquadCreated { get; } = new();
        public BrakkaAction<DisbandReason> SquadDisbanded { get; } = new();
        public BrakkaAction<string, int> SquadMemberInvited { get; } = new();
        public BrakkaAction<string, int> SquadMemberJoined { get; } = new();
        public BrakkaAction<string, int> SquadMemberLeft { get; } = new();
        public BrakkaAction<SquadState> SquadStateChangedResult { get; } = new();
        public BrakkaAction<IReadOnlyList<string>> LocalPlayerInvited { get; } = new();
        public string[] Members { get; set; } = [];
        public SquadReference? Squad => null;
        public bool IsSquadLeader { get; set; }
        public SquadState SquadState { get; private set; } = SquadState.Forming;
        public bool InSquad => true;
        public string SquadID => "pack";
        public int SquadSize => Members.Length;
        public string? SquadLeader => Members[0];
        public IEnumerable<string>? CurrentSquadMembers => Members;
        public IEnumerable<string>? JoinedSquadMembers => Members;
        public bool IsListening => false;
        public bool HasInvites => false;
        public IEnumerable<string> PendingInvites => [];

        public bool IsInSquad(string playerId) => JoinedSquadMembers!.Contains(playerId);
        public bool HasSeatInSquad(string playerId) => Members.Contains(playerId);
        public string CreateNewSquad(int capacity) => "";
        public bool InvitePlayer(string playerId) => Note($"invite {playerId}");
        public bool KickPlayer(string playerId) => Note($"kick {playerId}");
        public bool AcceptSquadInvite(string squadId) => Note($"accept {squadId}");
        public void RejectSquadInvite(string squadId) => Note($"reject {squadId}");
        public void LeaveSquad() => Note("leave");
        public void DisbandSquad() { }
        public void StartListening() { }
        public void StopListening() { }

        public void SetSquadState(SquadState state)
        {
            Note($"{SquadState = state}");
            SquadStateChangedResult.Invoke(state);
        }

        private bool Note(string call)
        {
            Calls.Add(call);
            return true;
        }
    }
}
