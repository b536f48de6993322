using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>What is known of a player that decides the buttons of the pop-up.</summary>
[Flags]
public enum FriendButtonLayout
{
    None = 0,
    Friended = 1,
    InClan = 2,
    InMyClan = 4,
    SquadInviteSent = 8,
    SquadInviteReceived = 16,
    InMySquad = 32,
    IsOnline = 64,
    CanSpectate = 128,
}

/// <summary>The pop-up of the friends screen: one player's figures, and what can be done with them.</summary>
public sealed class UserInfoMessagePrefab : InjectedLoader, IuiLoader<BrakkaPlayerUIContract>
{
    /// <summary>The whole name, as it must be typed to find the player.</summary>
    public Text DisplayName = null!;

    /// <summary>The skin that the player has played most.</summary>
    public LiveFigure AvatarImage = null!;

    public PlayerFiguresUILoader Figures = null!;
    public PlayerReferenceUILoader Presence = null!;
    public Button CloseUserInfoButton = null!;
    public Button FriendRemove = null!;
    public Button FriendInvite = null!;
    public Button Observe = null!;
    public Button SquadInvite = null!;

    // No screen offers these: there are no clans, and no invitation is ever sent.
    public Button SquadCancel = null!;
    public Button ClanInvite = null!;
    public Button ClanRemove = null!;

    private BrakkaPlayerUIContract? contract;
    private bool _isRemoving;

    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public GameDataManager GameDataManager { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;
    [Inject] public IRealtimeDatabaseService RealtimeDatabaseService { get; set; } = null!;

    public void LoadToUI(BrakkaPlayerUIContract? player)
    {
        contract = player;
        if (!this.ShowFor(player, hidesOnNull: true))
            return;
        DisplayName.Value = player.profile.DisplayName ?? "";
        Figures.LoadToUI(player);
        Presence.LoadToUI(player);
        WhenInjected(() =>
        {
            var favourite = player.UserInfo?.Stats.OrderByDescending(static skin => skin.Value.Played).FirstOrDefault().Key;
            AvatarImage.Show(SkinUtils.Instance.GetSkinDataAssetBySkinId(favourite) ?? GameDataManager.Skins.FirstOrDefault());
            var layout = player.isFriend ? FriendButtonLayout.Friended : FriendButtonLayout.None;
            SetButtonState(PlayerAccountData.DevTag == "Developer" ? layout | FriendButtonLayout.CanSpectate : layout);
        }, isShown: true);
    }

    public void Close() => LoadToUI(null);

    public void SetButtonState(FriendButtonLayout layout)
    {
        FriendInvite.SceneObject.SetActive(!layout.HasFlag(FriendButtonLayout.Friended));
        FriendRemove.SceneObject.SetActive(layout.HasFlag(FriendButtonLayout.Friended));
        ClanInvite.SceneObject.SetActive(!layout.HasFlag(FriendButtonLayout.InClan));
        ClanRemove.SceneObject.SetActive(layout.HasFlag(FriendButtonLayout.InClan));
        SquadInvite.SceneObject.SetActive(contract is { isInvitable: true });
        SquadCancel.SceneObject.SetActive((layout & (FriendButtonLayout.SquadInviteSent | FriendButtonLayout.InMySquad)) != 0);
        Observe.SceneObject.SetActive(layout.HasFlag(FriendButtonLayout.CanSpectate));
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Listen(PromiseCloudScript.OnFriendListUpdated, _ => Close());
        Listen(CloseUserInfoButton.OnClick, Close);
        Listen(FriendRemove.OnClick, OnDeletePlayer);
        Listen(FriendInvite.OnClick, () => contract!.OnClickAddFriend?.Invoke(contract));
        Listen(SquadInvite.OnClick, () => contract!.OnClickInvite?.Invoke(contract));
        Listen(Observe.OnClick, OnClickObserveButton);
        Listen(ClanInvite.OnClick, AddPlayerToClan);
        Listen(ClanRemove.OnClick, RemovePlayerFromClan);
        Listen(SquadCancel.OnClick, SquadCancelOnClick);
    }

    private void OnDeletePlayer()
    {
        // A second request would fail, because the friend is no longer on the list.
        if (_isRemoving)
            return;
        _isRemoving = true;
        PromiseCloudScript.RemoveFriend(contract!.profile.PlayerId).Finally(() => _isRemoving = false)
            .Done(rejected: failure => MessageManager.ShowRefusal("Still your friend", failure));
    }

    private void OnClickObserveButton()
    {
        var playerId = contract!.profile.PlayerId;
        Close();
        RealtimeDatabaseService.ObservePlayer(playerId);
    }

    private static void AddPlayerToClan() => throw new NotImplementedException("There are no clans.");

    private static void RemovePlayerFromClan() => throw new NotImplementedException("There are no clans.");

    private static void SquadCancelOnClick() => throw new NotImplementedException("An invitation cannot be withdrawn.");
}
