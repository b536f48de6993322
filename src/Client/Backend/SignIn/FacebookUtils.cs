using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Logs in to the social network and signs in with its token; where that fails, signs in silently.</summary>
public sealed class FacebookUtils
{
    static FacebookUtils() => GameLoop.WasReset += static () => Instance = null;

    /// <summary>For code that nobody injects.</summary>
    public static FacebookUtils? Instance { get; private set; }

    [Inject] public BackendManager BackendManager { get; set; } = null!;
    [Inject] public BackendAuthService BackendAuthService { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;

    /// <summary>Hears how the network's window ended; <see cref="OnFacebookLoggedIn"/> when null.</summary>
    public Action<IdentityResult>? AuthenticateCallback { get; private set; }

    private IdentityProvider Network => BackendAuthService.SocialNetwork;

    public void TryAuthenticateFacebook(Action<IdentityResult>? callback)
    {
        AuthenticateCallback = callback;
        if (Network.IsInitialized)
            OnFacebookInitComplete();
        else
            Network.Init(OnFacebookInitComplete);
    }

    public void OnFacebookInitComplete()
    {
        if (BackendAuthService.AuthType != Authtypes.Facebook)
            return;
        if (Network.IsLoggedIn)
            BackendManager.Login(null, Network.AccessToken);
        else if (!Network.IsInitialized)
            SignInSilently();
        else
            Network.LogIn(AuthenticateCallback ?? OnFacebookLoggedIn);
    }

    public void OnFacebookLoggedIn(IdentityResult result)
    {
        if (result is { Cancelled: false, Error: "" })
        {
            BackendManager.Login(null, result.AccessToken);
            return;
        }
        MessageManager.ShowMessage(MessageType.Error, result.Cancelled
            ? new ErrorMessageData { Title = "Facebook Login Cancelled", Body = "Facebook Login was cancelled by user." }
            : new ErrorMessageData { Title = "Facebook Login Error", Body = result.Error });
        SignInSilently();
    }

    [PostConstruct]
    private void OnInjected() => Instance = this;

    // Through the manager, or nobody would load the account.
    private void SignInSilently()
    {
        BackendAuthService.AuthType = Authtypes.Silent;
        BackendManager.Login(null);
    }
}
