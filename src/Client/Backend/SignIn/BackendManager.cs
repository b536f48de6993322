using System.Globalization;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>
/// Leads from a sign-in to a game that is ready: completes the account, loads it with the title data and the catalogues,
/// and offers another try when any of that fails.
/// </summary>
[Storable]
public sealed class BackendManager
{
    private const string OneAtATime = "Not allowed to login to multiple accounts at the same time";
    private const string DevicesKey = "DevicesInfo";
    private const int MostDevices = 20;

    /// <summary>A sign-in that takes longer is cancelled, and the player is offered another try.</summary>
    public float LoginTimeoutSeconds = 30;

    /// <summary>Fetched in this order: heroes refer to abilities, and skins to heroes.</summary>
    public List<string> Catalogs = ["VirtualGoods", "Abilities", "Camps", "Characters", "Killstreaks", "Maps"];

    private Promise m_loggingIn = Promise.Rejected(new InvalidOperationException("Login request not started yet"));
    private double _loginStartedAt;
    private bool _hasToldRefusal;

    /// <summary>The popup that says why the server can't be reached, and what to run if it can be reached after all.</summary>
    private (SceneObject? Popup, Action? Retry)? _complaint;

    static BackendManager() => GameLoop.WasReset += static () => Instance = null;

    /// <summary>For code that can't have the manager injected.</summary>
    public static BackendManager? Instance { get; private set; }

    public BrakkaAction OnLoggedIn { get; } = new();

    /// <summary>Resolves when the current login is complete. It outlasts failed attempts.</summary>
    public Promise PromiseLoginSuccess { get; private set; } = new("Login");

    [Inject] public BackendAuthService BackendAuthService { get; set; } = null!;
    [Inject] public GameDataManager GameDataManager { get; set; } = null!;
    [Inject] public ShopService ShopService { get; set; } = null!;
    [Inject] public TitleData TitleData { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;

    /// <summary>What a sign-in fetches when its caller names nothing else.</summary>
    [Inject] public InfoRequestParameters DefaultParameters { get; set; } = null!;

    /// <summary>Signs in with the stored kind of credential. If that fails, the player gets a popup to try again.</summary>
    /// <param name="authToken">The token of the social network or of Apple.</param>
    public Promise Login(InfoRequestParameters? parameters, string authToken = "")
    {
        var auth = BackendAuthService;
        if (m_loggingIn.IsPending)
            return (parameters ?? auth.InfoRequestParams) == auth.InfoRequestParams ? m_loggingIn : Promise.Rejected(new InvalidOperationException(OneAtATime));
        auth.InfoRequestParams = parameters ?? auth.InfoRequestParams;
        switch (auth.AuthType)
        {
            case Authtypes.None:
                auth.Authenticate();
                return Refuse("Login failed. AuthType was none. Player needs to register their account first");
            case Authtypes.Silent or Authtypes.Facebook or Authtypes.AppleSignIn:
                return Begin(auth.AuthType, authToken, nickName: null);
            default:
                return Refuse($"Login failed. BackendManager does not handle AuthType: {auth.AuthType}");
        }

        Promise Refuse(string reason) => m_loggingIn = Promise.Rejected(new ArgumentException(reason));
    }

    public Promise RegisterWithFacebook(string nickName, string ticket) => Register(Authtypes.Facebook, nickName, ticket);

    public Promise RegisterWithApple(string nickName, string token) => Register(Authtypes.AppleSignIn, nickName, token);

    public Promise RegisterBackendAccount(string nickName) => m_loggingIn.IsPending ? m_loggingIn : Begin(Authtypes.Silent, "", nickName);

    /// <summary>Reads title data, account and catalogues again.</summary>
    public Promise FetchOutdatedData() =>
        Promise.All(PlayerAccountData.RefreshPlayerAccountData(), TitleData.RefreshTitleData(), PromiseCloudScript.FetchAllCatalogs(Catalogs).Demphen());

    /// <summary>Reads what has changed while the connection was lost. If that fails, the next reconnection does it.</summary>
    public void CatchUp()
    {
        if (m_loggingIn.State != PromiseState.Resolved)
            return;
        // A server that no longer knows the session needs a new sign-in.
        if (!ServerConnection.Require().IsSignedIn)
        {
            Login(null, BackendAuthService.AuthTicket);
            return;
        }
        PlayerAccountData.SendAgain();
        // The server may have been started with new content, and the next season begins for an account as after a sign-in.
        PromiseCloudScript.OnLogin_InitAccountDefaults().Then(FetchOutdatedData)
            .Done(rejected: static failure => Log.Warning($"The account could not be read again: {failure.Report()}"));
    }

    /// <summary>Called once a frame.</summary>
    public void Update()
    {
        // Cutting the connection makes the request fail that the login is waiting for.
        if (m_loggingIn.IsPending && Clock.UnscaledNow - _loginStartedAt > LoginTimeoutSeconds)
            ServerConnection.Require().Client.CutLine();
        TellOfRefusal();
        WithdrawComplaint();
    }

    public void EnforceEULAAgreement() => EnforceAgreement("EULA_Date", PlayerAccountData.EULA_Date, TitleData.EULA_Date, new()
    {
        Title = "Accept EULA",
        Body = "You must accept the EULA to continue playing.",
        ToggleButtonText = "EULA Link",
        Url = TitleData.EULA_Url ?? "",
    });

    public void EnforcePrivacyAgreement() => EnforceAgreement("Privacy_Date", PlayerAccountData.Privacy_Date, TitleData.Privacy_Date, new()
    {
        Title = "Accept Privacy Policy",
        Body = "You must accept the Privacy Policy to continue playing.",
        ToggleButtonText = "Privacy Link",
        Url = TitleData.Privacy_Url ?? "",
    });

    /// <summary>Adds this machine to the account's list of devices, unless it is listed already.</summary>
    public Promise SendDeviceInfo(InfoResultPayload? payload)
    {
        var devices = KnownDevices(payload);
        var device = DeviceInfo.ThisDevice;
        if (!devices.Exists(known => (known?.Model, known?.Name) == (device.Model, device.Name)))
            devices.Add(device);
        // The server limits the size of the list, and a machine that has a new name at every start would exceed it.
        devices.RemoveRange(0, Math.Max(0, devices.Count - MostDevices));
        return PromiseCloudScript.UpdateUserData(new() { [DevicesKey] = Json.Write(devices) }).Demphen();
    }

    private static List<DeviceInfo?> KnownDevices(InfoResultPayload? payload)
    {
        try
        {
            return payload?.UserData?.GetValueOrDefault(DevicesKey) is { } record ? Json.Read<List<DeviceInfo?>>(record.Value) ?? [] : [];
        }
        catch (FormatException fault)
        {
            Log.Warning($"'{DevicesKey}' cannot be read and starts anew. {fault.Message}");
            return [];
        }
    }

    private static string DateText(DateTime date) => date.ToString("MM/dd/yyyy", CultureInfo.InvariantCulture);

    [PostConstruct]
    private void OnInjected() => Instance = this;

    private Promise Register(Authtypes kind, string nickName, string ticket) =>
        !m_loggingIn.IsPending ? Begin(kind, ticket, nickName)
        : BackendAuthService.AuthTicket == ticket ? m_loggingIn
        : Promise.Rejected(new InvalidOperationException(OneAtATime));

    /// <param name="nickName">Set for a registration.</param>
    private Promise Begin(Authtypes kind, string ticket, string? nickName)
    {
        var login = m_loggingIn = new Promise("Login attempt");
        _loginStartedAt = Clock.UnscaledNow;
        if (!PromiseLoginSuccess.IsPending)
            PromiseLoginSuccess = new Promise("Login");
        var success = PromiseLoginSuccess;
        login.Done(() =>
        {
            if (nickName is not null)
                PlayerAccountData.ChangeDisplayName(nickName).CatchAndDone();
            PlayerAccountData.SendAgain();
            success.Resolve();
            OnLoggedIn.Invoke();
        }, failure =>
        {
            if (failure is not OperationCanceledException)
                OfferRetry(failure, TryAgain);
        });
        SignIn(kind, ticket).Then(result => OnLoggedIn_Internal(result, isRegistration: nickName is not null)).Done(login.Resolve, login.Reject);
        return login;

        void TryAgain()
        {
            if (!m_loggingIn.IsPending)
                Begin(kind, ticket, nickName);
        }
    }

    /// <summary>Whichever of its three events the auth service raises settles the promise.</summary>
    private Promise<SignInResult> SignIn(Authtypes kind, string ticket)
    {
        var signedIn = new Promise<SignInResult>("Sign-in");
        var ended = signedIn.Finally(() =>
        {
            BackendAuthService.OnLoginSuccess.RemoveListener(signedIn.Resolve);
            BackendAuthService.OnBackendError.RemoveListener(Failed);
            BackendAuthService.OnDisplayAuthentication.RemoveListener(NeedsChoice);
        });
        BackendAuthService.OnLoginSuccess.AddListener(signedIn.Resolve);
        BackendAuthService.OnBackendError.AddListener(Failed);
        BackendAuthService.OnDisplayAuthentication.AddListener(NeedsChoice);
        BackendAuthService.InfoRequestParams ??= DefaultParameters;
        BackendAuthService.AuthTicket = ticket;
        try
        {
            BackendAuthService.Authenticate(kind);
        }
        catch (IOException fault)
        {
            signedIn.Reject(fault);
        }
        return ended;

        void Failed(ServiceError error) => signedIn.Reject(new BackendErrorException(error));

        void NeedsChoice() => signedIn.Reject(new OperationCanceledException("The player must choose how to sign in."));
    }

    private Promise OnLoggedIn_Internal(SignInResult result, bool isRegistration)
    {
        Log.Information($"User {result.BackendId} Logged In");
        if (isRegistration)
        {
            var today = DateText(ServerConnection.Require().UtcNow);
            PromiseCloudScript.UpdateUserData(new() { ["Privacy_Date"] = today, ["EULA_Date"] = today }).CatchAndDone();
        }
        var completed = PromiseCloudScript.OnLogin_InitAccountDefaults().Then(() => SendDeviceInfo(result.InfoResultPayload));
        // The account comes last: the lobby opens when it arrives, and shows heroes and goods at once.
        return Promise.All(completed, PromiseCloudScript.FetchAllCatalogs(Catalogs).Demphen())
            .Then(() => PlayerAccountData.RefreshPlayerAccountData(BackendAuthService.InfoRequestParams))
            .Then(() => Promise.All(PlayerAccountData.PromiseLoaded, TitleData.PromiseLoaded, GameDataManager.PromiseLoaded, ShopService.ShopIsOpen));
    }

    private void OfferRetry(Exception failure, Action retry)
    {
        // A faulty content file would be just as faulty at the next try.
        if (failure is ContentException)
        {
            Log.Exception(failure);
            return;
        }
        Log.Warning($"The sign-in failed: {failure.Report()}");
        Offer("Can't sign in", failure, "Try again", retry, retry);
    }

    /// <summary>Tells the player that the server refuses this version of the game, which another try wouldn't change.</summary>
    private void TellOfRefusal()
    {
        var refusal = ServerConnection.Require().Client.ConnectionError;
        if (refusal is null)
            _hasToldRefusal = false;
        if (_hasToldRefusal || m_loggingIn.State != PromiseState.Resolved || refusal?.Code is not (ServiceError.WrongVersion or ServiceError.UntrustedServer))
            return;
        _hasToldRefusal = true;
        Offer("The server has changed", new BackendErrorException(refusal), null, null, null);
    }

    private void WithdrawComplaint()
    {
        if (_complaint is not { } complaint || !ServerConnection.Require().Client.IsConnected)
            return;
        _complaint = null;
        MessageManager.CloseMessage(complaint.Popup);
        complaint.Retry?.Invoke();
    }

    /// <param name="playsHere">Runs when the player has left a server on another machine for the built-in one.</param>
    private void Offer(string title, Exception failure, string? button, Action? closed, Action? playsHere)
    {
        var connection = ServerConnection.Require();
        var popup = MessageManager.ShowMessage(MessageType.Error, new ErrorMessageData
        {
            Title = title,
            Body = connection.Explain(failure),
            ButtonText = button,
            CloseCallback = () =>
            {
                _complaint = null;
                closed?.Invoke();
            },
            OtherButtonText = connection.IsRemote ? "Play on this computer" : null,
            OtherCallback = () =>
            {
                _complaint = null;
                connection.PlayHere();
                playsHere?.Invoke();
            },
        });
        if (!connection.Client.IsConnected)
            _complaint = (popup, closed);
    }

    private void EnforceAgreement(string key, DateTime accepted, DateTime current, AcceptOrCancelMessageData question)
    {
        // Only the day of an acceptance is stored, so the time is ignored. Without a page to read, there is nothing to accept.
        if (accepted >= current.Date || question.Url.Length == 0)
            return;
        // The terms may be dated in the future. With today's date stored, the question would come back at every start.
        var now = ServerConnection.Require().UtcNow;
        var today = now > current ? now : current;
        question.AcceptCallback = () => PromiseCloudScript.UpdateUserData(new() { [key] = DateText(today) }).CatchAndDone();
        question.CancelCallback = Application.Quit;
        MessageManager.ShowMessage(MessageType.AcceptOrCancel, question);
    }
}
