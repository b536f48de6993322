using Thornmaw.Engine;
using ZindleTools.UI;

namespace Thornmaw.Client;

/// <summary>The player's own page: name, rank, career and past matches.</summary>
public sealed class ProfileView : WindowView
{
    public PlayerProfileUILoader profileUILoader = null!;
    public TierTableUILoader TierLoader = null!;
    public LiveFigure Figure = null!;
    public InterpelatedTextCounter goldCounter = null!;
    public Text DisplayName = null!;
    public Text HeroesText = null!;
    public Button ExitButton = null!;
    public Button UpgradesButton = null!;

    /// <summary>Each tab shows the page at the same index of <see cref="Pages"/>.</summary>
    public Toggle[] Tabs = [];

    /// <summary>The matches first; the others list skins.</summary>
    public ListStates[] Pages = [];

    public SceneObject CharacterCardPrefab = null!;
    public Transform CharacterUIRoot = null!;

    public Button EditNameButton = null!;
    public SceneObject ChangeNameWindow = null!;
    public TextInput NicknameInput = null!;
    public Button ChangeNameButton = null!;
    public Button CancelNameChangeButton = null!;
    public CanvasGroup ErrorText = null!;

    public SceneObject Scoreboard = null!;
    public Text ScoreboardTitle = null!;
    public PastTeamView BlueTeamContainer = null!;
    public PastTeamView RedTeamContainer = null!;
    public Button CloseScorebardButton = null!;
}
