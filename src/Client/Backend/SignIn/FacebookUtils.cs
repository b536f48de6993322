using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Logs in to the social network and signs in with its token; where that fails, signs in silently.</summary>
public sealed class FacebookUtils
{
    static FacebookUtils() => GameLoop.WasReset += static () => Instance = null;

    /// <summary>For code that can't have it injected.</summary>
    public static FacebookUtils? Instance { get; private set; }

    [Inject] public BackendManager BackendManager { get; set; } = null!;
    [Inject] public BackendAuthService BackendAuthService { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;

    /// <summary>Called when the sign-in window closes; if null, <see cref="OnFacebookLoggedIn"/> is called instead.</summary>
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

    // The manager does not only sign in, but also loads the account.
    private void SignInSilently()
    {
        BackendAuthService.AuthType = Authtypes.Silent;
        BackendManager.Login(null);
    }
}
