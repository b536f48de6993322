using Corvane.Bloomet;
using Corvane.Bloomet.Context;
using Corvane.Bloomet.Context.SceneService;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;
using Vexil.extensions.injector;
using Scene = Corvane.Bloomet.Context.SceneService.Scene;

namespace Thornmaw.Client;

/// <summary>One backdrop of the menu.</summary>
[Storable]
public sealed class RenderElement
{
    public string Id = "";
    public SceneObject? Render;
}

/// <summary>The root of the menu. Signs the player in behind the loading window, and opens home when the account has arrived.</summary>
public sealed class LobbyScene : Scene
{
    public const string MenuMusicName = "MenuMusic";

    private const double SignInAgainAfterSeconds = 300;
    private const float RefreshTimeoutSeconds = 10;

    /// <summary>The menu's windows are created below this.</summary>
    public Transform? MainWindowViewParent;

    public AudioMapper AudioMapper = null!;
    public AudioClip MenuMusic = null!;
    public AudioClip MatchMusic = null!;

    /// <summary>Covers the scene until home shows.</summary>
    public SceneObject blackScreen = null!;

    [Stored] private List<RenderElement> _Renders = [];
    private double timeOutOfFocus;
    private bool _hasShownMainMenu;

    /// <summary>Raised when the home screen shows for the first time since the scene was loaded.</summary>
    public static BrakkaAction onMenuIntroduction { get; } = new();

    /// <summary>Raised right after <see cref="onMenuIntroduction"/>.</summary>
    public static BrakkaAction onMainMenu { get; } = new();

    /// <summary>The backdrops of the menu that is loaded.</summary>
    public static List<RenderElement> Renders { get; private set; } = [];

    [Inject] public WindowManager WindowManager { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;
    [Inject] public BackendManager BackendManager { get; set; } = null!;
    [Inject] public BackendAuthService AuthService { get; set; } = null!;
    [Inject] public FacebookUtils FacebookUtils { get; set; } = null!;
    [Inject] public InfoRequestParameters AuthenticationParams { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public TelemetryService TelemetryService { get; set; } = null!;
    [Inject] public MenuRelayManager MenuRelayManager { get; set; } = null!;

    /// <summary>Returns to the menu, in place of all open scenes. Uses the scene service, which also prepares the scene's root.</summary>
    public static Promise<Scene> Return() =>
        Bloomet.Instance.GetService<ISceneService>().InstantiateScene("Menu", activator: static (name, _) => Scenes.Load(name));

    public static void HideAllRenders()
    {
        foreach (var element in Renders)
            element.Render.OrNothing()?.SetActive(false);
    }

    public static void ShowRender(string id) => ShowRender(Renders.FindIndex(element => element.Id == id));

    public static void ShowRender(int index)
    {
        if (Renders.ElementAtOrDefault(index) is not { } shown)
            return;
        foreach (var element in Renders)
            element.Render.OrNothing()?.SetActive(element == shown);
    }

    public override void Loaded()
    {
        // The program's window may have lost the focus before this scene existed to notice it.
        timeOutOfFocus = Clock.RealSinceStart;
        Renders = _Renders;
        SceneObjectEditorExtension.ClearAllPools();
        SetUpAudio();
        WindowManager.SetCanvasTransform(MainWindowViewParent);

        // Before any window opens: a window that is shown before it has its mediator never notifies the mediator.
        base.Loaded();
        WindowManager.WindowShow(MenuWindows.Loading);
        Listen(BackendAuthService.OnDisplayAuthentication, ShowRegisterPlayerScreen);
        Listen(PlayerAccountData.OnPlayerAccountDataChanged, SetRelayBindingsAndShowMainMenu);

        if (AuthService.IsLoggedIn)
            RefreshAccount();
        else
            LoginSequence();
    }

    protected override void OnFocus(bool focused)
    {
        if (!focused)
        {
            timeOutOfFocus = Clock.RealSinceStart;
        }
        else if (Clock.RealSinceStart - timeOutOfFocus > SignInAgainAfterSeconds && !whenLoaded.IsPending)
        {
            LoginSequence();
        }
    }

    private void SetUpAudio()
    {
        AudioService.SetAudioSourceData(AudioMapper.GetAudioSourceData());
        AudioService.SetMusicSnapshots(AudioMapper.MusicSnapshot1, AudioMapper.MusicSnapshot2);
        AudioService.SetRunner(this);
        AudioService.SetAudioClipByName(MenuMusicName, MenuMusic);
        AudioService.SetAudioClipByName("MatchMusic", MatchMusic);
    }

    // After a match, the menu opens with the account data that is known if the server doesn't answer in time.
    private void RefreshAccount()
    {
        BackendManager.FetchOutdatedData().Done(rejected: _ => OpenOnWhatIsKnown());
        Delay(RefreshTimeoutSeconds, OpenOnWhatIsKnown);

        void OpenOnWhatIsKnown() => PlayerAccountData.PromiseLoaded.CatchAndDone(SetRelayBindingsAndShowMainMenu);
    }

    private void LoginSequence()
    {
        AuthService.InfoRequestParams = AuthenticationParams;
        switch (AuthService.AuthType)
        {
            case Authtypes.Facebook:
                FacebookUtils.TryAuthenticateFacebook(FacebookUtils.OnFacebookLoggedIn);
                break;
            case Authtypes.AppleSignIn when SecureKeyStore.Get(SecureKeyStore.AppleSignInToken) is { Length: > 0 } token:
                BackendManager.Login(AuthenticationParams, token);
                break;
            case Authtypes.AppleSignIn:
                AuthService.Apple.LogIn(OnAppleSignIn);
                break;
            case Authtypes.None or Authtypes.Silent:
                BackendManager.Login(AuthenticationParams);
                break;
            default:
                BackendManager.Login(AuthenticationParams).Done(rejected: refusal => ShowSignInError(refusal.Message, ShowRegisterPlayerScreen));
                break;
        }
    }

    private void OnAppleSignIn(IdentityResult result)
    {
        if (result.AccessToken == "")
        {
            ShowSignInError(result.Cancelled ? "The sign-in was cancelled." : result.Error, LoginSequence);
            return;
        }
        SecureKeyStore.Set(SecureKeyStore.AppleSignInToken, result.AccessToken);
        BackendManager.Login(AuthenticationParams, result.AccessToken);
    }

    private void ShowSignInError(string body, Action next) =>
        MessageManager.ShowMessage(MessageType.Error, new ErrorMessageData { Title = "Can't sign in", Body = body, CloseCallback = next });

    private void ShowRegisterPlayerScreen()
    {
        WindowManager.WindowHide(MenuWindows.Loading);
        WindowManager.WindowShow(MenuWindows.Registration);
    }

    private void SetRelayBindingsAndShowMainMenu()
    {
        if (_hasShownMainMenu || !this.IsAlive())
            return;
        _hasShownMainMenu = true;
        FollowRelay();
        Note("MenuFPS", "fps", FPSNumberDisplay.FPS());
        Note("BrkkaVersion", "version", BundleVersionCode.GetBundleVersion());
        blackScreen.SetActive(false);
        ShowMainMenu();
        onMenuIntroduction.Invoke();
        onMainMenu.Invoke();
    }

    private void FollowRelay()
    {
        MatchServices.Relay!.SetNickname(PlayerAccountData.PublicName);
        Listen(MenuRelayManager._OnFailedToConnectToRelay, OnRelayFailed);
        Listen(MenuRelayManager._OnConnectionFail, OnRelayFailed);
        Listen(MenuRelayManager._OnConnectedToRelay, () => Note("RelayConnectionSuccess", "success", "Connected To Relay"));
        Listen(MenuRelayManager._OnDisconnectedFromRelay, () =>
        {
            Note("RelayDisconnected", "error", "Disconnected from Relay, unknown reason");
            if (!WindowManager.IsActive(MenuWindows.MainLobby))
                ShowMainMenu();
        });
    }

    private void OnRelayFailed(DisconnectCause cause)
    {
        Note("RelayConnectionFailed", "error", cause.ToString());
        ShowMainMenu();
    }

    private void ShowMainMenu()
    {
        WindowManager.HideAll();
        WindowManager.WindowShow(MenuWindows.MainLobby);
        WindowManager.WindowShow(MenuWindows.Header);
    }

    private void Note(string eventName, string key, object value) =>
        TelemetryService.WritePlayerEvent(eventName, new Dictionary<string, object?> { [key] = value });
}
