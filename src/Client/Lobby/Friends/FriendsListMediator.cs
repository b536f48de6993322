using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Runs the friends screen. While the player is in a squad, the squad's window takes the place of the lists.</summary>
public sealed class FriendsListMediator : WindowMediator, IOnShow, IOnHide
{
    private AbstractPlayerList? _shownList;
    private bool _needsRefresh;

    /// <summary>The player whose profile was asked for last.</summary>
    private BrakkaPlayerUIContract? _asked;

    /// <summary>Names and ids of friend requests that wait for an answer, and are not repeated meanwhile.</summary>
    private readonly HashSet<string> _beingAdded = [];

    [Inject] public FriendsListView View { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public WindowManager WindowManager { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;
    [Inject] public ISquadLeaderService SquadLeaderService { get; set; } = null!;
    [Inject] public SetElementVisibleSignal SetElementVisibleSignal { get; set; } = null!;

    public void OnShowWindow()
    {
        SetElementVisibleSignal.Dispatch(MenuElements.LobbyScreen, false);
        View.OwnName.Value = $"{Text.Escape(PlayerAccountData.Nickname)}<color=Amber>{PlayerAccountData.NameIDSuffix}</color>";
        View.OwnFigure.Show(SkinUtils.Instance.GetSkinDataAssetBySkinId(PlayerAccountData.LoadoutConfig.First(LoadoutConfig.Skin)?.ItemId));
        ShowSquad(SquadLeaderService.InSquad);
        FetchFriends();
    }

    public void OnHideWindow()
    {
        View.UserInfoMessagePrefab.Close();
        HideAddFriendPanel();
        OnTabStateChanged(TabStates.None);
    }

    public void OnTabStateChanged(TabStates tab)
    {
        _shownList = View.PlayerLists.ElementAtOrDefault((int)tab - 1);
        foreach (var (list, button) in View.PlayerLists.Zip(View.TabButtons))
        {
            list.SceneObject.SetActive(list == _shownList);
            button.SetWithoutNotify(list == _shownList);
        }
        RefreshPlayerLists();
    }

    /// <summary>Reloads the visible list at the end of the frame. The others load when their tab is chosen.</summary>
    public void RefreshPlayerLists() => _needsRefresh = true;

    public void ShowAddFriendPanel() => View.AddFriendPanel.SetActive(true);

    public void HideAddFriendPanel() => View.AddFriendPanel.SetActive(false);

    protected override void OnRegister()
    {
        foreach (var (index, tab) in View.TabButtons.Index())
        {
            Listen(tab.OnValueChanged, on =>
            {
                if (on)
                    OnTabStateChanged((TabStates)(index + 1));
            }, Until.Destroyed);
        }
        foreach (var list in View.PlayerLists)
            Listen(list.States!.RetryButton!.OnClick, list is FriendsPlayerList ? FetchFriends : RefreshPlayerLists, Until.Destroyed);
        Listen(PromiseCloudScript.OnFriendListUpdated, _ => RefreshPlayerLists(), Until.Destroyed);
        Listen(View.ShowAddFriendPanelButton.OnClick, ShowAddFriendPanel, Until.Destroyed);
        Listen(View.CloseAddFriendPanelButton.OnClick, HideAddFriendPanel, Until.Destroyed);
        Listen(View.AddFriendButton.OnClick, OnSearchAndAddFriendClicked, Until.Destroyed);
        Listen(View.AddFriendNameText.OnSubmitted, _ => OnSearchAndAddFriendClicked(), Until.Destroyed);
        Listen(SquadLeaderService.SquadCreated, () => WindowManager.WindowShow(Name), Until.Destroyed);
        Listen(SquadLeaderService.SquadDisbanded, OnSquadDisbanded, Until.Destroyed);
    }

    protected override void OnLateFrame()
    {
        if (!_needsRefresh)
            return;
        _needsRefresh = false;
        _shownList?.ReloadOrReport(MessageManager, contract =>
        {
            contract.OnClickProfile += OnProfileClicked;
            contract.OnClickAddFriend += OnAddFriendInListClicked;
            contract.OnClickInvite += SquadLeaderService.InviteIfFree;
        }).Done();
    }

    // Friends that are known already show at once. Without any, "no friends yet" would be a guess until the server has answered.
    private void FetchFriends()
    {
        var states = View.PlayerLists[0].States!;
        if (PlayerAccountData.Friends.Count == 0)
        {
            _needsRefresh = false;
            states.ShowWaiting();
        }
        PromiseCloudScript.GetFriendList().Done(rejected: _ =>
        {
            if (this.IsAlive() && PlayerAccountData.Friends.Count == 0)
                states.ShowFailed();
        });
    }

    private void OnSearchAndAddFriendClicked()
    {
        if (View.AddFriendNameText.Value == "")
        {
            MessageManager.ShowError("Invalid input", "Please provide a name to search for");
            return;
        }
        var name = View.AddFriendNameText.Value;
        Add(name, new() { FriendTitleDisplayName = name }, areFriends =>
        {
            // If no such player was found, the name stays in the field, so that a typing error can be corrected.
            if (!areFriends || !this.IsAlive() || View.AddFriendNameText.Value != name)
                return;
            HideAddFriendPanel();
            View.AddFriendNameText.Value = "";
        });
    }

    private void OnAddFriendInListClicked(BrakkaPlayerUIContract player) =>
        Add(player.profile.PlayerId, new() { FriendBackendId = player.profile.PlayerId }, static _ => { });

    private void Add(string player, FriendRequest request, Action<bool> answered)
    {
        if (_beingAdded.Add(player))
            PromiseCloudScript.AddFriend(request).Finally(() => _beingAdded.Remove(player)).Done(answered, OnAddFailed);
    }

    private void OnAddFailed(Exception failure)
    {
        Log.Warning($"The friend could not be added: {failure.Message}");
        View.UserInfoMessagePrefab.OrNothing()?.Close();
        MessageManager.ShowRefusal("No new friend", failure);
    }

    private void OnProfileClicked(BrakkaPlayerUIContract player)
    {
        _asked = player;
        var info = player.UserInfo is { } known ? Promise<FetchUserInfoResult?>.Resolved(known) : PromiseCloudScript.GetUserInfo(player.profile.PlayerId);
        info.Done(fetched =>
        {
            player.UserInfo = fetched;
            // On a slow connection, the player may have moved on to something else by now.
            if (this.IsAlive() && View.Content!.ActiveSelf && _asked == player && !View.AddFriendPanel.ActiveSelf && !MessageManager.IsAnyOpen)
                View.UserInfoMessagePrefab.LoadToUI(player);
        }, failure => MessageManager.ShowError("Player not loaded", failure.PlayerMessage()));
    }

    private void ShowSquad(bool isInSquad)
    {
        View.SquadWindow.SceneObject.SetActive(isInSquad);
        View.ActionBar.SetActive(!isInSquad);
        View.MainFriendsPanels.SetActive(!isInSquad);
        OnTabStateChanged(isInSquad ? TabStates.None : TabStates.Friends);
    }

    private void OnSquadDisbanded(DisbandReason reason)
    {
        ShowSquad(false);
        if (reason == DisbandReason.Disbanded)
            MessageManager.ShowError("Squad Disbanded", "The squad leader has disbanded the squad");
        else if (reason == DisbandReason.Kicked)
            MessageManager.ShowError("Kicked", "You have been kicked from the squad");
    }
}
