using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>The player's squad: its members, and for the leader the way to invite, kick and search for a match.</summary>
public sealed class SquadWindow : InjectedLoader
{
    private const string FindMatchText = "FIND\nMATCH";

    public Button FindMatchButton = null!;
    public Button ToggleStatsAndListButton = null!;
    public Button LeaveSquadButton = null!;
    public Text SquadStatusText = null!;
    public SceneObject SquadStatsPanel = null!;
    public SquadPlayerList SquadList = null!;
    public SceneObject TabTogglePanel = null!;

    /// <summary>The tabs. Each shows the list of players to invite at the same index of <see cref="PlayerLists"/>.</summary>
    public Toggle[] toggles = [];

    public AbstractPlayerList[] PlayerLists = [];

    private bool refreshSquads;
    private bool refreshPlayers;
    private Promise _squadLoad = PromiseHelper.Resolved;
    private Promise _playersLoad = PromiseHelper.Resolved;

    [Inject] public ISquadLeaderService SquadService { get; set; } = null!;
    [Inject] public MatchMakingService MatchMakingService { get; set; } = null!;
    [Inject] public BackendManager BackendManager { get; set; } = null!;
    [Inject] public WindowManager WindowManager { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        WhenInjected(Open, isShown: false);
    }

    // Requests that come while a load runs are merged into one that follows it.
    protected override void OnFrame()
    {
        if (refreshSquads && !_squadLoad.IsPending)
            (refreshSquads, _squadLoad) = (false, LoadSquad());
        if (refreshPlayers && !_playersLoad.IsPending)
            (refreshPlayers, _playersLoad) = (false, LoadPlayers());
    }

    private void Open()
    {
        Listen(LeaveSquadButton.OnClick, OnClickLeaveSquad);
        Listen(FindMatchButton.OnClick, OnClickFindMatch);
        Listen(ToggleStatsAndListButton.OnClick, () => RefreshPanels(!SquadStatsPanel.ActiveSelf));
        foreach (var (toggle, list) in toggles.Zip(PlayerLists))
        {
            Listen(toggle.OnValueChanged, on =>
            {
                list.SceneObject.SetActive(on);
                refreshPlayers |= on;
            });
            Listen(list.States!.RetryButton!.OnClick, () => refreshPlayers = true);
        }
        foreach (var change in new[] { SquadService.SquadMemberInvited, SquadService.SquadMemberJoined, SquadService.SquadMemberLeft })
            Listen(change, (_, _) => OnSquadMemberUpdated());
        Listen(SquadService.SquadStateChangedResult, OnSquadStateChanged);

        FindMatchButton.Label = FindMatchText;
        SquadStatsPanel.SetActive(true);
        OnSquadMemberUpdated();
        OnSquadStateChanged(SquadService.SquadState);
    }

    private void OnSquadMemberUpdated()
    {
        FindMatchButton.SceneObject.SetActive(SquadService.IsSquadLeader);
        ToggleStatsAndListButton.SceneObject.SetActive(SquadService.IsSquadLeader);
        RefreshPanels(!SquadService.IsSquadLeader || SquadStatsPanel.ActiveSelf);
    }

    private void RefreshPanels(bool showSquad)
    {
        SquadStatsPanel.SetActive(showSquad);
        TabTogglePanel.SetActive(!showSquad);
        ToggleStatsAndListButton.Label = showSquad ? "Invite" : "Members";
        (refreshSquads, refreshPlayers) = (showSquad, !showSquad);
        if (!showSquad)
            toggles[0].IsOn = true;
    }

    private Promise LoadSquad()
    {
        var isLeader = true;
        return SquadList.Reload(member =>
        {
            if (isLeader)
                SquadStatusText.Value = $"In {member.profile.GetUsername()}'s squad";
            isLeader = false;
            AddOnClickListeners(member);
        }).Catch(failure =>
        {
            Log.Warning($"The squad could not be loaded: {failure.Report()}");
            MessageManager.ShowError("Issue", "Unable to load Squad");
        });
    }

    private Promise LoadPlayers()
    {
        if (!SquadService.IsSquadLeader)
        {
            Log.Error("Only squad leaders can refresh player lists.");
            return PromiseHelper.Resolved;
        }
        return Promise.All(PlayerLists.Where(static list => list.IsActiveAndEnabled).Select(list => list.ReloadOrReport(MessageManager, AddOnClickListeners)));
    }

    private void AddOnClickListeners(BrakkaPlayerUIContract contract)
    {
        var hasSeat = SquadService.HasSeatInSquad(contract.playerReference);
        (contract.isFriendable, contract.isInvitable, contract.isKickable) = (false, !hasSeat, hasSeat && SquadService.IsSquadLeader);
        contract.OnClickInvite += SquadService.InviteIfFree;
        contract.OnClickKickPlayer += member => SquadService.KickPlayer(member.playerReference.BackendId);
    }

    private void OnClickFindMatch()
    {
        if (!SquadService.IsSquadLeader || SquadService.SquadSize == 0)
            return;
        var searches = SquadService.SquadState == SquadState.Forming;
        FindMatchButton.Label = searches ? "Cancel" : FindMatchText;
        SquadService.SetSquadState(searches ? SquadState.FindRoom : SquadState.Forming);
    }

    private void OnClickLeaveSquad()
    {
        if (SquadService.IsSquadLeader)
            MatchMakingService.LeaveMatchmaking();
        SquadService.LeaveSquad();
    }

    private void OnSquadStateChanged(SquadState state)
    {
        if (state == SquadState.FindRoom && SquadService.IsSquadLeader)
            SquadService.SetSquadState(SquadState.JoinRoom);
        else if (state == SquadState.JoinRoom)
            BackendManager.FetchOutdatedData().Done(EnterBattle, OnSyncFailed);
    }

    private void EnterBattle()
    {
        WindowManager.HideAll();
        WindowManager.WindowShow(MenuWindows.Matchmaking);
    }

    private void OnSyncFailed(Exception failure)
    {
        Log.Warning($"The squad could not enter a battle: {failure.Report()}");
        WindowManager.HideAll();
        WindowManager.WindowShow(MenuWindows.Header);
        WindowManager.WindowShow(MenuWindows.MainLobby);
        OnClickLeaveSquad();
        MessageManager.ShowError("Sync Error", "Failed to sync up with teammates before entering battle");
    }
}
