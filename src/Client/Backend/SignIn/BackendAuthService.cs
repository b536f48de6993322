using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Signs the player in, in the way that the preferences name, and links other ways to the account. It loads no data.</summary>
public sealed class BackendAuthService
{
    /// <summary>Names the game in sign-ins, and in the regions of matchmaking.</summary>
    internal const string TitleId = "Thornmaw";

    private const string AuthTypeKey = "BackendAuthType";
    private const string RememberMeKey = "BackendLoginRemember";
    private const string RememberMeIdKey = "BackendIdPassGuid";

    private static BackendAuthService? _instance;

    public string Email = "";
    public string Username = "";
    public string Password = "";

    /// <summary>The token of the social network, of Google or of Apple.</summary>
    public string AuthTicket = "";

    /// <summary>The parts of the account that come with the answer to a sign-in.</summary>
    public InfoRequestParameters? InfoRequestParams;

    /// <summary>Whether linking takes a credential away from another account that has it.</summary>
    public bool ForceLink;

    private Authtypes _signedInWith = Authtypes.Silent;

    static BackendAuthService() => GameLoop.WasReset += static () =>
    {
        (_instance, BackendId, SessionTicket, EntityToken) = (null, null, null, null);
        (OnDisplayAuthentication, OnLoginSuccess, OnBackendError, OnBackendLink) = (new(), new(), new(), new());
    };

    public BackendAuthService() => _instance = this;

    /// <summary>The player must choose how to sign in.</summary>
    public static BrakkaAction OnDisplayAuthentication { get; private set; } = new();

    public static BrakkaAction<SignInResult> OnLoginSuccess { get; private set; } = new();

    /// <summary>A sign-in has failed.</summary>
    public static BrakkaAction<ServiceError> OnBackendError { get; private set; } = new();

    /// <summary>A link has ended; without an error it was made.</summary>
    public static BrakkaAction<Authtypes, ServiceError?> OnBackendLink { get; private set; } = new();

    public static BackendAuthService Instance => _instance ?? new();

    public static string? BackendId { get; private set; }
    public static string? SessionTicket { get; private set; }
    public static EntityKey? EntityToken { get; private set; }

    public IdentityProvider SocialNetwork { get; } = new(CredentialKind.Social);
    public IdentityProvider Apple { get; } = new(CredentialKind.Apple);

    /// <summary>Stays true while a lost connection is being found again.</summary>
    public bool IsLoggedIn => BackendId is not null;

    public Authtypes AuthType
    {
        get => (Authtypes)Preferences.GetInt(AuthTypeKey, (int)Authtypes.Silent);
        set => Preferences.SetInt(AuthTypeKey, (int)value);
    }

    public bool RememberMe
    {
        get => Preferences.GetInt(RememberMeKey) != 0;
        set => Preferences.SetInt(RememberMeKey, value ? 1 : 0);
    }

    /// <summary>Setting it to null or to an empty text stores a new random id.</summary>
    public string? RememberMeId
    {
        get => Preferences.GetString(RememberMeIdKey);
        set => Preferences.SetString(RememberMeIdKey, string.IsNullOrEmpty(value) ? Guid.NewGuid().ToString() : value);
    }

    private static ServerConnection Connection => ServerConnection.Require();

    public void ClearRememberMe()
    {
        Preferences.Delete(RememberMeKey);
        Preferences.Delete(RememberMeIdKey);
    }

    /// <summary>Signs in this way, now and at the next start.</summary>
    public void Authenticate(Authtypes kind)
    {
        AuthType = kind;
        Authenticate();
    }

    public void Authenticate()
    {
        switch (AuthType)
        {
            case Authtypes.None:
                OnDisplayAuthentication.Invoke();
                break;
            case Authtypes.Silent:
                SilentlyAuthenticate();
                break;
            case Authtypes.EmailAndPassword:
                AuthenticateEmailPassword();
                break;
            case Authtypes.RegisterBackendAccount:
                AddAccountAndPassword();
                break;
            case Authtypes.Facebook:
                AuthenticateFacebook();
                break;
            case Authtypes.Google:
                AuthenticateGooglePlayGames();
                break;
            case Authtypes.AppleSignIn:
                AuthenticateAppleSignin();
                break;
        }
    }

    /// <param name="callback">Takes the result, or null after a failure, in place of the events.</param>
    public void SilentlyAuthenticate(Action<SignInResult?>? callback = null) => SignIn(CredentialKind.Device, ServerConnection.DeviceSecret, callback);

    public void AuthenticateEmailPassword()
    {
        if (RememberMe && !string.IsNullOrEmpty(RememberMeId))
        {
            SignIn(CredentialKind.Custom, RememberMeId);
        }
        else if (!RememberMe && Email.Length == 0 && Password.Length == 0)
        {
            OnDisplayAuthentication.Invoke();
        }
        else
        {
            Send(new SignInRequest { Kind = CredentialKind.Email, Credential = Email, Password = Password }, result =>
            {
                if (RememberMe)
                    RememberThisDevice();
                OnLoginSuccess.Invoke(result);
            }, OnBackendError.Invoke);
        }
    }

    /// <summary>Gives this installation's account an e-mail address and a password.</summary>
    public void AddAccountAndPassword() => SilentlyAuthenticate(result =>
    {
        if (result is null)
        {
            OnBackendError.Invoke(new ServiceError(ServiceError.Unknown, "Silent Authentication by Device failed"));
            return;
        }
        var request = new AddCredentialsRequest { Username = Username.Length > 0 ? Username : result.BackendId, Email = Email, Password = Password };
        Call("AddCredentials", request, () =>
        {
            if (RememberMe)
                RememberThisDevice();
            AuthType = _signedInWith = Authtypes.EmailAndPassword;
            OnLoginSuccess.Invoke(result);
        }, OnBackendError.Invoke);
    });

    /// <inheritdoc cref="SilentlyAuthenticate"/>
    public void AuthenticateFacebook(Action<SignInResult?>? callback = null)
    {
        if (SocialNetwork is { IsInitialized: true, IsLoggedIn: true } && !string.IsNullOrEmpty(AuthTicket))
            SignIn(CredentialKind.Social, AuthTicket, callback);
        else
            OnDisplayAuthentication.Invoke();
    }

    /// <summary>Does nothing: the server has no such kind of credential.</summary>
    public void AuthenticateSteam() { }

    public void AuthenticateGooglePlayGames() => SignIn(CredentialKind.Google, AuthTicket);

    public void AuthenticateAppleSignin() => SignIn(CredentialKind.Apple, AuthTicket);

    /// <summary>Adds the credential in <see cref="AuthTicket"/> to the account; the next start signs in with it.</summary>
    public void Link(Authtypes kind)
    {
        if (kind is not (Authtypes.Facebook or Authtypes.Google or Authtypes.AppleSignIn))
            return;
        var credential = kind switch { Authtypes.Facebook => CredentialKind.Social, Authtypes.Google => CredentialKind.Google, _ => CredentialKind.Apple };
        AuthType = kind;
        if (kind == Authtypes.AppleSignIn)
            Log.Information("APPLE LINK BACKEND");
        Call("Link", new LinkRequest { Kind = credential, Credential = TicketForServer(), ForceLink = ForceLink }, () =>
        {
            _signedInWith = kind;
            OnBackendLink.Invoke(kind, null);
        }, error =>
        {
            // If the kind that failed stayed stored, the next start would sign in with it, and so open another account.
            AuthType = _signedInWith;
            OnBackendLink.Invoke(kind, error);
        });
    }

    /// <summary>Only the social network can be unlinked. The stored kind stays as it is.</summary>
    public void Unlink(Authtypes kind, Action? callback = null, Action<ServiceError>? errorCallback = null)
    {
        if (kind == Authtypes.Facebook)
            Call("Unlink", new LinkRequest { Kind = CredentialKind.Social }, callback, errorCallback);
    }

    public void UnlinkSilentAuth() =>
        SilentlyAuthenticate(static _ => Call("Unlink", new LinkRequest
        {
            Kind = CredentialKind.Device,
            Credential = Connection.ForThisServer(ServerConnection.DeviceSecret),
        }));

    private static void Call(string name, object request, Action? answered = null, Action<ServiceError>? failed = null) =>
        Connection.Client.Accounts.Call<object>(name, request, _ => answered?.Invoke(), error => failed?.Invoke(error));

    private string TicketForServer() => string.IsNullOrEmpty(AuthTicket) ? "" : Connection.ForThisServer(AuthTicket);

    private void RememberThisDevice()
    {
        RememberMeId = null;
        AuthType = Authtypes.EmailAndPassword;
        Call("Link", new LinkRequest { Kind = CredentialKind.Custom, Credential = Connection.ForThisServer(RememberMeId!), ForceLink = ForceLink });
    }

    private void SignIn(CredentialKind kind, string secret, Action<SignInResult?>? callback = null)
    {
        Connection.Reach(() =>
        {
            var secrets = secret.Length > 0 ? Connection.SecretsForThisServer(secret) : [""];
            var mayCreate = kind != CredentialKind.Custom;
            var request = new SignInRequest { Kind = kind, Credential = secrets[0], FormerCredentials = secrets[1..], CreateAccount = mayCreate };
            Send(request, callback ?? OnLoginSuccess.Invoke!, Failed);
        }, Failed);

        void Failed(ServiceError error)
        {
            // A change of the password has made the remembered id invalid, so the next sign-in asks for the password. To sign in
            // to a new, empty account instead would look like lost progress.
            if (kind == CredentialKind.Custom && error.Code == ServiceError.AccountNotFound)
                ClearRememberMe();
            if (callback is null && OnBackendError.HasListeners)
            {
                OnBackendError.Invoke(error);
                return;
            }
            callback?.Invoke(null);
            Log.Error(error.Report);
        }
    }

    private void Send(SignInRequest request, Action<SignInResult> succeeded, Action<ServiceError> failed)
    {
        (request.TitleId, request.InfoRequestParameters) = (TitleId, InfoRequestParams);
        var kind = AuthType;
        Connection.Client.Accounts.SignIn(request, result =>
        {
            (BackendId, SessionTicket, EntityToken, _signedInWith) = (result.BackendId, result.SessionTicket, result.Entity, kind);
            succeeded(result);
        }, failed);
    }
}
