using Thornmaw.Services;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

// Linking the account to the social network and to Apple.
public sealed partial class SettingsScreenMediator
{
    [Inject] public BackendAuthService BackendAuthService { get; set; } = null!;

    private void ShowAccountLinks()
    {
        View.FacebookButton.Transform.Parent!.SceneObject.SetActive(BackendAuthService.SocialNetwork.IsOffered);
        View.AppleButton.Transform.Parent!.SceneObject.SetActive(BackendAuthService.Apple.IsOffered);
        View.FacebookButtonText.Value = BackendAuthService.AuthType == Authtypes.Facebook ? "unlink" : "connect";
        View.FacebookButton.Interactable = true;
    }

    // The stored kind changes only with the link itself, so a cancelled one leaves the way of signing in as it was.
    private void OnFacebookConnectButtonClicked()
    {
        View.FacebookButton.Interactable = false;
        var network = BackendAuthService.SocialNetwork;
        if (BackendAuthService.AuthType == Authtypes.Facebook)
            BackendAuthService.Unlink(Authtypes.Facebook, OnUnlinked, error => Fail("Unlink Facebook Error", error.Message));
        else
            network.Init(() => network.LogIn(OnFacebookLoggedIn));
    }

    private void OnUnlinked()
    {
        BackendAuthService.SocialNetwork.LogOut();
        BackendAuthService.Authenticate(Authtypes.Silent);
        Succeed("Unlink Facebook Success", "Unlinking Facebook was successful.");
    }

    private void OnFacebookLoggedIn(IdentityResult result)
    {
        if (result.Cancelled)
            Fail("Link Facebook Cancelled", "Linking Facebook was cancelled by user.");
        else if (result.AccessToken == "")
            Fail("Link Facebook Error", result.Error);
        else
            Link(Authtypes.Facebook, result.AccessToken);
    }

    private void OnSigninWithApple(IdentityResult result)
    {
        if (result.Error != "")
            Fail("Apple Signin Error", result.Error);
        if (result.AccessToken == "")
            return;
        SecureKeyStore.Set(SecureKeyStore.AppleSignInToken, result.AccessToken);
        Link(Authtypes.AppleSignIn, result.AccessToken);
    }

    private void Link(Authtypes kind, string token)
    {
        BackendAuthService.AuthTicket = token;
        BackendAuthService.Link(kind);
    }

    private void LinkBackend(Authtypes kind, ServiceError? error)
    {
        var provider = kind == Authtypes.Facebook ? "Facebook" : "Apple";
        if (error is null)
            Succeed($"Link {provider} Success", $"Linking {provider} was successful.");
        else
            Fail($"Link {provider} Error", error.Message);
    }

    private void Succeed(string title, string body)
    {
        ShowAccountLinks();
        MessageManager.ShowMessage(MessageType.Success, new SuccessMessageData { Title = title, Body = body });
    }

    private void Fail(string title, string body)
    {
        ShowAccountLinks();
        ShowError(title, body);
    }
}
