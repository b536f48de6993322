using Thornmaw.Engine;
using Thornmaw.Simulation;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Handles the buttons of the settings: closing, leaving a match, quitting, links and the player's comment.</summary>
public sealed partial class SettingsScreenMediator : WindowMediator, IOnShow
{
    private const int ShortestComment = 5;

    /// <summary>Asks whether to quit. It closes with the settings, because it would lie over whatever closes them.</summary>
    private SceneObject? _quitQuestion;

    [Inject] public SettingsScreenView View { get; set; } = null!;
    [Inject] public SettingsScreenController SettingsScreen { get; set; } = null!;
    [Inject] public SettingsScreenVisible SettingsScreenVisible { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public TitleData TitleData { get; set; } = null!;
    [Inject] public MatchExit MatchExit { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;
    [Inject] public UIAudioManager UIAudioManager { get; set; } = null!;

    public void OnShowWindow()
    {
        View.LeaveGameButton.SceneObject.SetActive(LockstepGame.Running);
        View.NotchToggle.SceneObject.SetActive(Devices.HasNotch || IOSNotchToggle.StoredValue);
        ShowAccountLinks();

        // Buttons for which the server's title data has no address are hidden.
        Offer(View.Privacy_Button.SceneObject, TitleData.Privacy_Url);
        Offer(View.EULA_Button.SceneObject, TitleData.EULA_Url);
        Offer(View.RateButton.SceneObject, TitleData.GooglePlayPage_URL);
        Offer(View.CommentPost_Button.Transform.Parent!.SceneObject, TitleData.UserCommentEmail);

        VirtualCursor.AllowInScene = true;
        SettingsScreenVisible.Dispatch(true);
        UIAudioManager.SendPlayRequest(View.windowOpenSound, UIAudioPriority.Open);

        static void Offer(SceneObject control, string? address) => control.SetActive(!string.IsNullOrEmpty(address));
    }

    public void CloseWindow()
    {
        SettingsScreen.Hide();
        MessageManager.CloseMessage(_quitQuestion);
        _quitQuestion = null;
        Preferences.Save();
        if (LockstepGame.Running && !LockstepGame.WatchingMatch)
            VirtualCursor.AllowInScene = false;
        SettingsScreenVisible.Dispatch(false);
        UIAudioManager.SendPlayRequest(View.windowCloseSound, UIAudioPriority.Close);
    }

    /// <summary>Gives up the running match for good, and goes back to the menu.</summary>
    public void RelayLeaveGame()
    {
        CloseWindow();
        VirtualCursor.AllowInScene = true;
        MatchExit.GiveUpSeat();
    }

    protected override void OnRegister()
    {
        Listen(View.CloseButton.OnClick, CloseWindow, Until.Destroyed);
        Listen(View.LeaveGameButton.OnClick, RelayLeaveGame, Until.Destroyed);
        Listen(View.QuitButton.OnClick, QuitGame, Until.Destroyed);
        Listen(View.FacebookButton.OnClick, OnFacebookConnectButtonClicked, Until.Destroyed);
        Listen(View.AppleButton.OnClick, () => BackendAuthService.Apple.LogIn(OnSigninWithApple), Until.Destroyed);
        Listen(BackendAuthService.OnBackendLink, LinkBackend, Until.Destroyed);
        Listen(View.RateButton.OnClick, OnRateButtonClicked, Until.Destroyed);
        Listen(View.RemapperButton.OnClick, ShowRemapper, Until.Destroyed);
        Listen(View.controlMapper.OnScreenClosed, SettingsScreen.Show, Until.Destroyed);
        Listen(View.Privacy_Button.OnClick, () => Application.OpenUrl(TitleData.Privacy_Url ?? ""), Until.Destroyed);
        Listen(View.EULA_Button.OnClick, () => Application.OpenUrl(TitleData.EULA_Url ?? ""), Until.Destroyed);
        Listen(View.CommentPost_Button.OnClick, CommentPost_Button_OnClick, Until.Destroyed);
        Scenes.ActiveChanged += OnSceneChanged;
        View.VersionValue.Value = BundleVersionCode.GetBundleVersion();
        View.DebugConsoleToggle?.Transform.Parent!.SceneObject.SetActive(Application.IsDevelopmentBuild);
    }

    protected override void OnRemove() => Scenes.ActiveChanged -= OnSceneChanged;

    // Settings that were opened while a match was loading would cover its beginning.
    private void OnSceneChanged(Scene left, Scene entered)
    {
        // Opens the settings again, which close below.
        View.controlMapper.Close();
        if (SettingsScreen.SettingsScreen is { IsDestroyed: false, ActiveSelf: true })
            CloseWindow();
    }

    private void QuitGame()
    {
        if (!LockstepGame.Running || LockstepGame.WatchingMatch || CharacterView.GetLockstepGameState() == GameState.Ended)
        {
            Application.Quit();
            return;
        }
        _quitQuestion = MessageManager.ShowMessage(MessageType.Error, new ErrorMessageData
        {
            Title = "Quit the game?",
            // The menu offers to rejoin a match only if others play in it too.
            Body = StoredRoom.Name != ""
                ? "Your team fights on without you. If you start the game again soon, you can come back to it."
                : "If you quit now, this battle is gone.",
            ButtonText = "Keep playing",
            CloseCallback = () => _quitQuestion = null,
            OtherButtonText = "Quit game",
            OtherCallback = Application.Quit,
        });
    }

    private void OnRateButtonClicked()
    {
        View.rateGame.link = TitleData.GooglePlayPage_URL ?? "";
        View.rateGame.ShowRateMarket();
    }

    private void ShowRemapper()
    {
        SettingsScreen.Hide();
        View.controlMapper.Open();
    }

    private void CommentPost_Button_OnClick()
    {
        var comment = View.CommentPost_Text.Value;
        if (comment.Length < ShortestComment)
        {
            ShowError("Comment too short", "You must enter more than 4 letters.");
            return;
        }
        var subject = Uri.EscapeDataString($"Comment from {PlayerAccountData.BackendId}");
        if (Application.OpenUrl($"mailto:{TitleData.UserCommentEmail}?subject={subject}&body={Uri.EscapeDataString(comment)}"))
            View.CommentPost_Text.Value = "";
        else
            ShowError("No mail program", $"Please send your comment to {TitleData.UserCommentEmail} yourself.");
    }

    private void ShowError(string title, string body) => MessageManager.ShowMessage(MessageType.Error, new ErrorMessageData { Title = title, Body = body });
}
