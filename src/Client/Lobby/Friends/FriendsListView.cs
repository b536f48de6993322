using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The list that the friends screen shows. After <see cref="None"/>, they are in the order of the tabs.</summary>
public enum TabStates
{
    None,
    Friends,
    Recent,
    Clan,
    Facebook,
}

/// <summary>The friends screen: lists of players behind tabs, and the way to add one by name.</summary>
public sealed class FriendsListView : WindowView
{
    /// <summary>In the order of <see cref="TabStates"/>, like <see cref="TabButtons"/>.</summary>
    public AbstractPlayerList[] PlayerLists = [];

    public Toggle[] TabButtons = [];
    public SceneObject ActionBar = null!;
    public SceneObject MainFriendsPanels = null!;
    public SquadWindow SquadWindow = null!;
    public UserInfoMessagePrefab UserInfoMessagePrefab = null!;

    /// <summary>What a friend must type to find the player.</summary>
    public Text OwnName = null!;

    public LiveFigure OwnFigure = null!;
    public Button ShowAddFriendPanelButton = null!;
    public SceneObject AddFriendPanel = null!;
    public TextInput AddFriendNameText = null!;
    public Button AddFriendButton = null!;
    public Button CloseAddFriendPanelButton = null!;
}
