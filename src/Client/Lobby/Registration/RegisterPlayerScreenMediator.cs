using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Creates the player's account: bound to this installation, to the social network or to Apple.</summary>
public sealed class RegisterPlayerScreenMediator : WindowMediator, IOnShow
{
    [Inject] public RegisterPlayerScreenView View { get; set; } = null!;
    [Inject] public BackendAuthService BackendAuthService { get; set; } = null!;
    [Inject] public BackendManager BackendManager { get; set; } = null!;
    [Inject] public FacebookUtils FacebookUtils { get; set; } = null!;
    [Inject] public WindowManager WindowManager { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;
    [Inject] public TitleData TitleData { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;

    public void OnShowWindow()
    {
        View.FacebookConnectButton.SceneObject.SetActive(BackendAuthService.SocialNetwork.IsOffered);
        View.AppleSigninButton.SceneObject.SetActive(BackendAuthService.Apple.IsOffered);
        View.EULA_Button.SceneObject.SetActive(!string.IsNullOrEmpty(TitleData.EULA_Url));
        View.Privacy_Button.SceneObject.SetActive(!string.IsNullOrEmpty(TitleData.Privacy_Url));
    }

    protected override void OnRegister()
    {
        Listen(View.CreateAccountButton.OnClick, CreateAccount, Until.Destroyed);
        Listen(View.FacebookConnectButton.OnClick, OnFacebookConnectClicked, Until.Destroyed);
        Listen(View.AppleSigninButton.OnClick, OnAppleSigninClicked, Until.Destroyed);
        Listen(View.EULA_Button.OnClick, () => Application.OpenUrl(TitleData.EULA_Url ?? ""), Until.Destroyed);
        Listen(View.Privacy_Button.OnClick, () => Application.OpenUrl(TitleData.Privacy_Url ?? ""), Until.Destroyed);
        Listen(View.EULA_Toggle.OnValueChanged, _ => View.ShowError(""), Until.Destroyed);
        Listen(View.Privacy_Toggle.OnValueChanged, _ => View.ShowError(""), Until.Destroyed);
    }

    private void CreateAccount()
    {
        if (CheckAgreements())
            Register(BackendManager.RegisterBackendAccount, View.ShowError);
    }

    private void OnFacebookConnectClicked()
    {
        if (!CheckAgreements())
            return;
        BackendAuthService.AuthType = Authtypes.Facebook;
        FacebookUtils.TryAuthenticateFacebook(OnFacebookResult);
    }

    private void OnFacebookResult(IdentityResult result)
    {
        if (result.AccessToken != "")
        {
            SuggestName(result.Name);
            Register(name => BackendManager.RegisterWithFacebook(name, result.AccessToken), ShowInvalidName);
            return;
        }
        BackendAuthService.AuthType = Authtypes.None;
        if (result.Cancelled)
            ShowPopup("Facebook Login Cancelled", "Facebook Login was cancelled by user.");
        else
            ShowPopup("Facebook Login Error", result.Error);
    }

    private void OnAppleSigninClicked()
    {
        if (CheckAgreements())
            BackendAuthService.Apple.LogIn(OnAppleResult);
    }

    private void OnAppleResult(IdentityResult result)
    {
        if (result.Error != "")
            ShowPopup("Apple Signin Error", result.Error);
        if (result.AccessToken == "")
            return;
        SuggestName(result.Name);
        Register(name =>
        {
            SecureKeyStore.Set(SecureKeyStore.AppleSignInToken, result.AccessToken);
            return BackendManager.RegisterWithApple(name, result.AccessToken);
        }, ShowInvalidName);
    }

    private bool CheckAgreements()
    {
        var missing = !View.EULA_Toggle.IsOn ? "EULA" : !View.Privacy_Toggle.IsOn ? "Privacy Policy" : null;
        View.ShowError(missing is null ? "" : $"You must accept the {missing} before creating an account.");
        return missing is null;
    }

    /// <summary>Fills in a name, unless the player has typed one.</summary>
    private void SuggestName(string name)
    {
        if (View.NicknameInput.Value == "")
            View.NicknameInput.Value = name;
    }

    /// <summary>Hands over to the loading window if the name is sound. A sign-in that fails offers another try by itself.</summary>
    private void Register(Func<string, Promise> signIn, Action<string> refuse)
    {
        var nickName = View.NicknameInput.Value;
        PlayerAccountData.PromiseDisplayNameValid(nickName).Done(() =>
        {
            WindowManager.WindowShow(MenuWindows.Loading);
            WindowManager.WindowHide(MenuWindows.Registration);
            signIn(nickName);
        }, refusal => refuse(refusal.Message));
    }

    private void ShowInvalidName(string reason) => ShowPopup("Invalid User Name", reason);

    private void ShowPopup(string title, string body) => MessageManager.ShowMessage(MessageType.Error, new ErrorMessageData { Title = title, Body = body });
}
